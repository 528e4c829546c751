// How an object is shown in a legend: an "Annotation" holds one "LegendEntry", whose IconDisplayStyle is "on", "off" or
// "children". Both are classes of the dictionary, not of graphics objects.
#pragma once

class QBInterface;

void registerAnnotationClasses();  // once, after the common class "GObject" is in the dictionary

// The caller's reference. Another word than the three counts as "on".
QBInterface* newAnnotation(const char* iconDisplayStyle);
