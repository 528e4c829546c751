package com.tavrin.qv.peer.ui;

import java.math.BigDecimal;
import java.math.MathContext;
import java.util.Locale;

/** Numbers as the cells of a table show them, by the names of ColumnFormat. */
final class NumberText {
    private static final int SHORT_DECIMALS = 4, LONG_DECIMALS = 15, BANK_DECIMALS = 2;
    private static final double SMALLEST_FIXED = 1e-3, LARGEST_FIXED = 1e5, LARGEST_WHOLE = 1e15;
    private static final double RATIO_TOLERANCE = 1e-6;

    private NumberText() {}

    /** The name is in lower case. One that is no number format counts as "short". */
    static String of(double number, String format) {
        if (format.equals("+")) return number > 0 ? "+" : number < 0 ? "-" : "";
        if (!Double.isFinite(number)) return exact(number);
        return switch (format) {
            case "long" -> fixed(number, LONG_DECIMALS);
            case "short e" -> printed(number, SHORT_DECIMALS, 'e');
            case "long e" -> printed(number, LONG_DECIMALS, 'e');
            case "short g" -> general(number, SHORT_DECIMALS + 1);
            case "long g" -> general(number, LONG_DECIMALS);
            case "short eng" -> engineering(number, SHORT_DECIMALS);
            case "long eng" -> engineering(number, LONG_DECIMALS - 1);
            case "bank" -> printed(number, BANK_DECIMALS, 'f');
            case "rat" -> ratio(number);
            default -> fixed(number, SHORT_DECIMALS);
        };
    }

    /** A text that reads back as the same number, for editing. */
    static String exact(double number) {
        if (Double.isInfinite(number)) return number > 0 ? "Inf" : "-Inf";
        return isWhole(number) ? Long.toString((long) number) : Double.toString(number).replace('E', 'e');
    }

    private static boolean isWhole(double number) {
        return number == Math.rint(number) && Math.abs(number) < LARGEST_WHOLE;
    }

    private static String printed(double number, int decimals, char conversion) {
        return String.format(Locale.ROOT, "%." + decimals + conversion, number);
    }

    private static String fixed(double number, int decimals) {
        if (isWhole(number)) return exact(number);
        double size = Math.abs(number);
        return printed(number, decimals, size >= SMALLEST_FIXED && size < LARGEST_FIXED ? 'f' : 'e');
    }

    private static String general(double number, int digits) {
        return printed(number, digits, 'g').replaceFirst("(\\.\\d*?)0+(e|$)", "$1$2").replaceFirst("\\.(e|$)", "$1");
    }

    /** The exponent is a multiple of three. */
    private static String engineering(double number, int decimals) {
        BigDecimal value = BigDecimal.valueOf(number).round(new MathContext(decimals + 3));
        int exponent = number == 0 ? 0 : 3 * Math.floorDiv(value.precision() - value.scale() - 1, 3);
        return String.format(Locale.ROOT, "%." + decimals + "fe%+03d", value.movePointLeft(exponent), exponent);
    }

    /** The first convergent of the continued fraction that is close enough. */
    private static String ratio(double number) {
        double numerator = Math.rint(number), denominator = 1, lastNumerator = 1, lastDenominator = 0;
        double rest = number - numerator;
        while (rest != 0 && Math.abs(number - numerator / denominator) > RATIO_TOLERANCE * Math.abs(number)) {
            double term = Math.rint(1 / rest);
            rest = 1 / rest - term;
            double nextNumerator = term * numerator + lastNumerator;
            double nextDenominator = term * denominator + lastDenominator;
            lastNumerator = numerator;
            lastDenominator = denominator;
            numerator = nextNumerator;
            denominator = nextDenominator;
        }
        if (!isWhole(numerator) || !isWhole(denominator)) return fixed(number, SHORT_DECIMALS);
        String text = exact(numerator * Math.signum(denominator));
        return Math.abs(denominator) == 1 ? text : text + "/" + exact(Math.abs(denominator));
    }
}
