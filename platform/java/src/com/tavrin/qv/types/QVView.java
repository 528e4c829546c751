package com.tavrin.qv.types;

/** The direction from which an axes is seen, in degrees. */
public final class QVView {
    private final double azimuth, elevation;

    public QVView(double azimuth, double elevation) {
        this.azimuth = azimuth;
        this.elevation = elevation;
    }

    public double getAzimuth() {
        return azimuth;
    }

    public double getElevation() {
        return elevation;
    }
}
