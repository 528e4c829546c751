// Numbers: rounding, powers, and the QR factorisation.
#pragma once

bool utFinite(double value);  // neither infinite nor NaN
double utGetRealMax();
double utDoubleScalarRound(double value);  // nearest integer, halves away from zero

double muFdlibm_atan(double x);
double muFdlibm_tan(double x);
double muFdlibm_pow(double x, double y);
double muFdlibm_hypot(double x, double y);
namespace mu {
// Repeated multiplication; the reciprocal for negative exponents.
double DoubleScalarIntPower(double base, double exponent);
}  // namespace mu

// QR factorisation of a column-major m-by-n matrix by reflections. xzDgeqrf leaves R in the upper triangle
// and the reflections below; xzDorgqr then replaces that by Q, its column signs chosen so that R has a
// positive diagonal: the Q of a rotation matrix is the matrix itself.
void xzDgeqrf(int m, int n, double* a, int lda, double* tau);
void xzDorgqr(int m, int n, int k, double* a, int lda, const double* tau);
