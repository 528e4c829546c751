#include "plot_objects/common/color_data.h"

#include <algorithm>

#include "include/internal/painters_records.h"
#include "platform/core/saturate.h"

namespace qv::plot {
namespace {

template <class T>
double read(const void* values, size_t place) {
    return static_cast<double>(static_cast<const T*>(values)[place]);
}

}  // namespace

ElementReader* readerOf(dqClassID kind) {
    switch (kind) {
        case dqDOUBLE:
            return read<double>;
        case dqSINGLE:
            return read<float>;
        case dqINT8:
            return read<int8_t>;
        case dqUINT8:
        case dqLOGICAL:
        case dqCHAR:
            return read<uint8_t>;
        case dqINT16:
            return read<int16_t>;
        case dqUINT16:
            return read<uint16_t>;
        case dqINT32:
            return read<int32_t>;
        case dqUINT32:
            return read<uint32_t>;
        case dqINT64:
            return read<int64_t>;
        case dqUINT64:
            return read<uint64_t>;
        default:
            return nullptr;
    }
}

double fullIntensityOf(dqClassID kind) { return kind == dqUINT8 ? 255 : kind == dqUINT16 ? 65535 : 1; }

MeshColors::MeshColors(const dqArray_tag* data, bool isTrueColor, int m, int n, const double* rows)
    : m_(m), n_(n), rows_(rows) {
    if (!isTrueColor) return;
    const dqClassID kind = dqClassOf(data);
    read_ = readerOf(kind);
    planes_ = dqElements(data);
    highest_ = fullIntensityOf(kind);
    if (!read_ || !planes_ || dqCount(data) < int64_t{3} * m * n) m_ = n_ = 0;
}

inline MeshColor MeshColors::rgb(size_t place) const {
    const size_t plane = static_cast<size_t>(m_) * n_;
    if (read_ == read<double>) {  // the usual class needs neither calls nor divisions
        const double* red = static_cast<const double*>(planes_) + place;
        return {red[0], red[plane], red[2 * plane]};
    }
    return {read_(planes_, place) / highest_, read_(planes_, place + plane) / highest_,
            read_(planes_, place + 2 * plane) / highest_};
}

MeshColor MeshColors::operator()(int r, int c) const {
    if (m_ < 1 || n_ < 1 || (!planes_ && !rows_)) return noMeshColor;
    r = std::min(r, m_ - 1);
    c = std::min(c, n_ - 1);
    if (planes_) {
        const auto [red, green, blue] = rgb(static_cast<size_t>(c) * m_ + r);
        const auto isInRange = [](double part) { return part >= 0 && part <= 1; };
        if (!isInRange(red) || !isInRange(green) || !isInRange(blue)) return noMeshColor;
        return {red, green, blue};
    }
    const double row = rows_[static_cast<size_t>(r) * n_ + c];
    return row == noPixel ? noMeshColor : MeshColor{row, 0, 0};
}

bool MeshColors::areAllColors() const {
    for (int c = 0; c < n_; ++c)
        for (int r = 0; r < m_; ++r)
            if (!isColor((*this)(r, c))) return false;
    return true;
}

ColorPlanes::ColorPlanes(const MeshColors& colors, const Colortable_tag* table)
    : rows_(colors.m_), columns_(colors.n_) {
    const int length = get_ColortablePtr_colormap_length(table);
    const size_t size = static_cast<size_t>(rows_) * columns_;
    if (size == 0 || (colors.isIndexed() && (length < 1 || !colors.rows_))) return;
    values_.resize(3 * size);
    for (int r = 0; r < rows_; ++r)
        for (int c = 0; c < columns_; ++c) {
            const size_t texel = static_cast<size_t>(r) * columns_ + c;
            Triple rgb;
            if (colors.isIndexed()) {
                const double* red = table->map + std::clamp(saturate<int>(colors.rows_[texel]), 0, length - 1);
                rgb = {red[0], red[length], red[2 * static_cast<size_t>(length)]};
            } else {
                rgb = colors.rgb(static_cast<size_t>(c) * rows_ + r);
            }
            for (size_t i = 0; i < 3; ++i) values_[texel + i * size] = rgb[i];
        }
}

TriTexture ColorPlanes::texture() const {
    if (values_.empty()) return {};
    const double* red = values_.data();
    const size_t size = values_.size() / 3;
    return {red, red + size, red + 2 * size, rows_, columns_};
}

}  // namespace qv::plot
