// Numbers: rounding, powers, and the QR factorisation.
#include "platform/core/numerics.h"

#include <algorithm>
#include <cfloat>
#include <cmath>
#include <cstdint>
#include <vector>

bool utFinite(double value) { return std::isfinite(value); }
double utGetRealMax() { return DBL_MAX; }
double utDoubleScalarRound(double value) { return std::round(value); }

double muFdlibm_atan(double x) { return std::atan(x); }
double muFdlibm_tan(double x) { return std::tan(x); }
double muFdlibm_pow(double x, double y) { return std::pow(x, y); }
double muFdlibm_hypot(double x, double y) { return std::hypot(x, y); }

double mu::DoubleScalarIntPower(double base, double exponent) {
    // Exponentiation by squaring. Exponents beyond the clamp would give the same result.
    double power = 1;
    for (auto n = uint64_t(std::min(std::fabs(exponent), 0x1p62)); n; n >>= 1, base *= base)
        if (n & 1) power *= base;
    return exponent < 0 ? 1 / power : power;
}

namespace {

// Applies the reflection I - tau * v * v' to a column. v is 1 at `first`, then the stored elements below it.
void reflect(const double* v, double tau, double* column, int first, int m) {
    double sum = column[first];
    for (int i = first + 1; i < m; ++i) sum += v[i] * column[i];
    sum *= tau;
    column[first] -= sum;
    for (int i = first + 1; i < m; ++i) column[i] -= sum * v[i];
}

}  // namespace

void xzDgeqrf(int m, int n, double* a, int lda, double* tau) {
    for (int k = 0; k < std::min(m, n); ++k) {
        double* column = a + size_t(k) * lda;
        double below = 0;
        for (int i = k + 1; i < m; ++i) below = std::hypot(below, column[i]);
        tau[k] = 0;
        if (below == 0) continue;  // already zero below the diagonal
        const double alpha = column[k], beta = -std::copysign(std::hypot(alpha, below), alpha);
        tau[k] = (beta - alpha) / beta;
        for (int i = k + 1; i < m; ++i) column[i] /= alpha - beta;
        column[k] = beta;
        for (int j = k + 1; j < n; ++j) reflect(column, tau[k], a + size_t(j) * lda, k, m);
    }
}

void xzDorgqr(int m, int n, int k, double* a, int lda, const double* tau) {
    std::vector<double> q(size_t(m) * n);
    for (int j = 0; j < n; ++j) {
        double* column = &q[size_t(j) * m];
        column[j] = j < k && a[size_t(j) * lda + j] < 0 ? -1 : 1;  // makes the diagonal of R positive
        for (int i = k - 1; i >= 0; --i) reflect(a + size_t(i) * lda, tau[i], column, i, m);
    }
    for (int j = 0; j < n; ++j) std::copy_n(&q[size_t(j) * m], m, a + size_t(j) * lda);
}
