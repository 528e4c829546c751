// How alpha reaches a render buffer that can blend. RenderBuffer::blending points at this record, and is null in a
// buffer that cannot. An object fills it in before it calls a slot, and puts it back when it has finished.
#pragma once

struct Blending {
    // From 0 to 1, for the vertices of the next triangle in their order. Lines read two, masks and images one.
    float corner[3] = {1, 1, 1};
    // Borrowed. One for each texel of the texture, or each cell of the image, in the order of their colours.
    const float* plane = nullptr;
    bool smooth = false;  // lines get soft rims
};
