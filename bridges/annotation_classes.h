// How an object is shown in a legend: an "Annotation" holds one "LegendEntry", whose IconDisplayStyle is "on", "off" or
// "children". Both are classes of the dictionary, not of graphics objects.
#pragma once

class QBInterface;

void registerAnnotationClasses();  // call it once, after the class "GObject" is in the dictionary

// Returns a reference that the caller owns. An unknown style counts as "on".
QBInterface* newAnnotation(const char* iconDisplayStyle);
