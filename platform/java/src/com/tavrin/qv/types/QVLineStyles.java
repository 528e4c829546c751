package com.tavrin.qv.types;

/** The line style order of an axes: a line style code and a marker code for each entry. */
public final class QVLineStyles {
    private final int[] lineStyles, markers;

    public QVLineStyles(int[] lineStyles, int[] markers) {
        this.lineStyles = lineStyles;
        this.markers = markers;
    }

    public int[] getLineStyles() {
        return lineStyles;
    }

    public int[] getMarkers() {
        return markers;
    }
}
