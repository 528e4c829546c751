package com.tavrin.beans;

/** A word that an int property accepts, and the number that it stands for. */
public final class EnumPair {
    private final String name;
    private final int value;

    public EnumPair(String name, int value) {
        this.name = name;
        this.value = value;
    }

    public String getName() {
        return name;
    }

    public int getValue() {
        return value;
    }
}
