/*
 * Draws batches of triangles with OpenGL, using shader programs that are compiled when a set of
 * features and a pass first need them. drawBatch uploads the vertices and state, sets the uniforms
 * and draws; the fragment shader then works out colour, light, dashes and depth. The lists pass
 * appends fragments to a linked list for their pixel, while the other pass writes colour, serial
 * and depth directly. The shader text must agree with the layouts of Vertex, Detail and the light
 * records. Programs and buffers are kept by context, so the right context must be current before a
 * batch is drawn.
 */
#include "render/opengl/shaders.h"

#include <cstddef>
#include <map>
#include <string>

#include "platform/core/core.h"
#include "platform/window/drawing/rectangles.h"

namespace qv::opengl {
namespace {

// These values are the locations written as plain numbers in vertexShader, so a change of order
// must be made in both places.
enum Attribute {
    placeAttribute,
    colorAttribute,
    tagsAttribute,
    light1Attribute,
    light2Attribute,
    strokeAttribute,
    dashAttribute,
    planeAttribute
};
// The shaders receive these locations as macros from preamble(), so their order is free.
enum Uniform { scaleUniform, colormapUniform, textureUniform, dashesUniform, boxUniform };

// Both stages declare their `v` with CARRIED, which keeps the two sides of the interface
// identical. The integer members are flat because integers cannot be interpolated.
constexpr char varyings[] = R"(
#define USES(feature) ((FEATURES & (feature)) != 0)
#define CARRIED Carried { \
    float depth; vec4 color; flat uvec2 tags; vec3 light1; vec3 light2; vec4 stroke; float dash; flat uvec3 plane; }
)";

// Places are in pixels. With a target 400 wide the scale is 0.005, so x = 100 lands at -0.5. Row 0
// goes to OpenGL's row 0 without a flip, so gl_FragCoord gives the buffer's own column and row.
constexpr char vertexShader[] = R"(
layout(location = 0) in vec3 place;
layout(location = 1) in vec4 color;
layout(location = 2) in uvec2 tags;
layout(location = 3) in vec3 light1;
layout(location = 4) in vec3 light2;
layout(location = 5) in vec4 stroke;
layout(location = 6) in float dash;
layout(location = 7) in uvec3 plane;
layout(location = SCALE_UNIFORM) uniform vec2 scale;
out CARRIED v;

void main() {
    // The depth bypasses gl_Position, whose range of -1 to 1 would lose its last bits.
    gl_Position = vec4(place.xy * scale - 1, 0, 1);
    v.depth = place.z;
    v.color = color;
    v.tags = tags;
    v.light1 = light1;
    v.light2 = light2;
    v.stroke = stroke;
    v.dash = dash;
    v.plane = plane;
}
)";

// has() first tests the compiled features, a constant that lets the driver drop unused branches,
// then the vertex's own bits. A list's head holds index + 1, so 0 can mean the end. The counter
// goes on rising when fragments no longer fit, but those are not stored. Alpha has 16 bits, split
// between two words: 0.5 becomes 32768, with low byte 0 and high byte 128. The link shares its
// word with the low byte and has 24 bits, which limits the capacity.
constexpr char fragmentShader[] = R"(
in CARRIED v;
layout(binding = COLORMAP_UNIT) uniform sampler2D colormap;
layout(binding = TABLE_UNIT) uniform sampler2D picture;
layout(location = COLORMAP_UNIFORM) uniform ivec3 colormapShape;  // run length, last entry, step
layout(location = TEXTURE_UNIFORM) uniform ivec3 pictureShape;
layout(location = DASHES_UNIFORM) uniform uvec2 dashes;           // bits, period
layout(std430, binding = LIGHT_BINDING) readonly buffer Light {
    vec4 ambient;    // w: SpecularColorReflectance
    vec4 viewer;     // w: 1 under perspective
    vec4 material;   // diffuse, specular, exponent, BackFaceLighting
    vec4 sources[];  // two for each light: its position (w: 1 if local) and its colour
};

bool has(int feature) { return USES(feature) && (int(v.tags.y) & feature) != 0; }

// As FaceDepths::at.
float depthHere() {
    if (has(OWN_DEPTHS)) return min(v.depth, 1);
    uvec2 pixel = uvec2(gl_FragCoord.xy);
    return float(v.plane.x + pixel.x * v.plane.y + pixel.y * v.plane.z) * (1.0 / 2147483648.0);
}

vec4 entry(sampler2D table, ivec3 shape, ivec2 place) {
    int i = clamp(place.x + place.y * shape.x, 0, shape.y) / shape.z;
    return texelFetch(table, ivec2(i % TABLE_WIDTH, i / TABLE_WIDTH), 0);
}

vec3 unit(vec3 a) { return dot(a, a) > 0 ? normalize(a) : vec3(0); }

// The same formula as in zbuffer/lighting_model.cpp.
void lightAt(vec3 normal, vec3 point, out vec3 diffuse, out vec3 specular) {
    diffuse = ambient.rgb;
    specular = vec3(0);
    if (!(dot(normal, normal) > 0)) return;
    normal = normalize(normal);
    vec3 towardsViewer = unit(viewer.xyz - viewer.w * point);
    bool isBack = dot(normal, towardsViewer) < 0;
    if (isBack && material.w == BACK_UNLIT) return;
    for (int i = 0; i < sources.length(); i += 2) {
        vec3 direction = unit(sources[i].xyz - sources[i].w * point);
        float facing = dot(normal, direction);
        float glare = dot(2 * facing * normal - direction, towardsViewer);
        if (isBack && material.w == BACK_REVERSED) facing = -facing;
        if (facing < 0 || direction == vec3(0)) continue;
        diffuse += material.x * facing * sources[i + 1].rgb;
        if (glare > 0) specular += material.y * pow(glare, material.z) * sources[i + 1].rgb;
    }
}

vec4 shade() {
    vec4 color = v.color;
    if (has(ROWS)) color.rgb = entry(colormap, colormapShape, ivec2(v.color.x, 0)).rgb;
    if (has(TEXTURED)) color = entry(picture, pictureShape, ivec2(v.color.xy)) * vec4(1, 1, 1, color.a);
    if (has(LIT)) {
        vec3 diffuse = v.light1, specular = v.light2;
        if (has(LIT_BY_PIXEL)) lightAt(v.light1, v.light2, diffuse, specular);
        color.rgb = color.rgb * diffuse + mix(color.rgb, vec3(1), ambient.w) * specular;
    }
    if (has(SMOOTH)) {
        float beyond = max(max(-v.stroke.x, v.stroke.x - v.stroke.z), 0);
        color.a *= clamp(v.stroke.w + 0.5 - length(vec2(beyond, v.stroke.y)), 0, 1);
    }
    if (has(DASHED) && (dashes.x >> uint(max(v.dash + 0.5, 0)) % dashes.y & 1u) == 0) color.a = 0;
    if (has(OWN_DEPTHS) && v.depth < 0) color.a = 0;  // in front of the near plane
    color = clamp(color, 0, 1);
    return vec4(floor(color.rgb * 255 + 0.001), color.a);
}

#if LISTS
layout(binding = DEPTH_UNIT) uniform sampler2D opaqueDepths;
layout(binding = SERIAL_UNIT) uniform usampler2D opaqueSerials;
layout(location = BOX_UNIFORM) uniform ivec4 box;  // left, top, width; the number of fragments that fit
layout(std430, binding = HEAD_BINDING) buffer Heads { uint heads[]; };
layout(std430, binding = FRAGMENT_BINDING) writeonly buffer Fragments { uvec4 fragments[]; };
layout(std430, binding = COUNTER_BINDING) buffer Counter { uint counter; };

// Writes the record Fragment of fragment_lists.cpp.
void main() {
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    float depth = depthHere(), opaque = texelFetch(opaqueDepths, pixel, 0).x;
    bool isSeen = depth < opaque || (depth == opaque && v.tags.x > texelFetch(opaqueSerials, pixel, 0).x);
    vec4 color = shade();
    uvec4 bytes = uvec4(color.rgb, color.a * 65535 + 0.5);
    if (!isSeen || bytes.a == 0) return;
    uint index = atomicAdd(counter, 1u);
    if (index >= uint(box.w)) return;
    uint next = atomicExchange(heads[(pixel.y - box.y) * box.z + pixel.x - box.x], index + 1);
    fragments[index] = uvec4(bytes.a << 24 | next, floatBitsToUint(depth),
                             v.tags.x << 1 | uint((int(v.tags.y) & PART_OF_LINE) != 0),
                             bytes.a >> 8 << 24 | bytes.r << 16 | bytes.g << 8 | bytes.b);
}
#else
layout(location = 0) out vec4 shown;
layout(location = 1) out uint serial;

void main() {
    vec4 color = shade();
    if (color.a == 0) discard;
    shown = vec4(color.rgb / 255, 1);
    serial = v.tags.x;
    gl_FragDepth = depthHere();
}
#endif
)";

// Hands the C++ constants to the shaders as macros, so that the numbers are kept in one place.
// `LISTS` becomes 0 or 1 and selects one of the two main functions of the fragment shader.
std::string preamble(uint32_t features, Pass pass) {
    const std::pair<const char*, uint32_t> numbers[] = {
        {"FEATURES", features},
        {"LISTS", pass == Pass::lists},
        {"ROWS", colormapRows},
        {"TEXTURED", textured},
        {"LIT", lit},
        {"LIT_BY_PIXEL", litByPixel},
        {"DASHED", dashed},
        {"SMOOTH", smooth},
        {"PART_OF_LINE", partOfLine},
        {"OWN_DEPTHS", ownDepths},
        {"BACK_UNLIT", RenderMaterial::unlit},
        {"BACK_REVERSED", RenderMaterial::reverselit},
        {"TABLE_WIDTH", tableWidth},
        {"TABLE_UNIT", tableUnit},
        {"COLORMAP_UNIT", colormapUnit},
        {"DEPTH_UNIT", depthUnit},
        {"SERIAL_UNIT", serialUnit},
        {"LIGHT_BINDING", lightBinding},
        {"HEAD_BINDING", headBinding},
        {"FRAGMENT_BINDING", fragmentBinding},
        {"COUNTER_BINDING", counterBinding},
        {"SCALE_UNIFORM", scaleUniform},
        {"COLORMAP_UNIFORM", colormapUniform},
        {"TEXTURE_UNIFORM", textureUniform},
        {"DASHES_UNIFORM", dashesUniform},
        {"BOX_UNIFORM", boxUniform},
    };
    // GLSL requires the version before anything else but comments and white space, so the macros
    // follow it. Version 4.30 brings the storage buffers and explicit uniform locations used here.
    std::string text = "#version 430 core\n";
    for (const auto& [name, value] : numbers)
        text += std::string("#define ") + name + ' ' + std::to_string(value) + '\n';
    return text + varyings;
}

// Returns 0 after a warning if the driver rejects the program.
GLuint compile(uint32_t features, Pass pass) {
    const std::string first = preamble(features, pass);
    const GLuint program = gl.CreateProgram();
    const std::pair<GLenum, const char*> stages[] = {{GL_VERTEX_SHADER, vertexShader},
                                                     {GL_FRAGMENT_SHADER, fragmentShader}};
    for (const auto& [kind, body] : stages) {
        const GLuint shader = gl.CreateShader(kind);
        // Both stages get the same first part, so they see the same features and the same CARRIED
        // block.
        const char* const parts[] = {first.c_str(), body};
        gl.ShaderSource(shader, 2, parts, nullptr);
        gl.CompileShader(shader);
        gl.AttachShader(program, shader);
        gl.DeleteShader(shader);  // the program keeps it
    }
    // A shader that failed to compile makes the link fail as well, so this one status covers both
    // stages.
    gl.LinkProgram(program);
    GLint isLinked = 0;
    gl.GetProgramiv(program, GL_LINK_STATUS, &isLinked);
    if (isLinked) return program;
    // Starts out empty, so the warning stays valid text even if the driver writes no log.
    char log[1000] = "";
    gl.GetProgramInfoLog(program, sizeof log, nullptr, log);
    dqWarningMsgIdAndTxt("ZEVRA:qv:opengl", "The OpenGL driver rejected a shader.\n%s", log);
    return 0;
}

// The driver's objects that all frames share.
struct Pipeline {
    // A rejected program stays here as 0. It is not compiled again, and its warning appears once
    // for each context.
    std::map<std::pair<uint32_t, Pass>, GLuint> programs;
    GLuint vertices = 0, details = 0, light = 0;

    // Needs a current context. The vertex array stays bound and its name is not kept, so drawBatch
    // relies on nobody leaving another one bound in this context.
    Pipeline() {
        GLuint layout = 0;
        gl.GenVertexArrays(1, &layout);
        gl.BindVertexArray(layout);
        for (GLuint* buffer : {&vertices, &details, &light}) gl.GenBuffers(1, buffer);
        // While a buffer is bound, OpenGL takes this pointer argument as a byte offset into it.
        const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
        const auto floats = [&](Attribute attribute, int count, size_t stride, size_t offset) {
            gl.VertexAttribPointer(attribute, count, GL_FLOAT, GL_FALSE, static_cast<GLsizei>(stride), at(offset));
        };
        // An attribute remembers the buffer bound at the time of its pointer call. Uploading new
        // contents later under the same buffer name needs no new setup.
        gl.BindBuffer(GL_ARRAY_BUFFER, vertices);
        floats(placeAttribute, 3, sizeof(Vertex), offsetof(Vertex, x));
        floats(colorAttribute, 4, sizeof(Vertex), offsetof(Vertex, color));
        // The integer form keeps all 32 bits; the ordinary one would convert them to floats. The
        // two numbers are the serial and the feature bits that follow it.
        gl.VertexAttribIPointer(tagsAttribute, 2, GL_UNSIGNED_INT, sizeof(Vertex), at(offsetof(Vertex, serial)));
        gl.VertexAttribIPointer(planeAttribute, 3, GL_UNSIGNED_INT, sizeof(Vertex), at(offsetof(Vertex, plane)));
        for (Attribute attribute : {placeAttribute, colorAttribute, tagsAttribute, planeAttribute})
            gl.EnableVertexAttribArray(attribute);
        gl.BindBuffer(GL_ARRAY_BUFFER, details);
        floats(light1Attribute, 3, sizeof(Detail), offsetof(Detail, light));
        // The six floats of `light` feed two attributes: a normal and a point, or the diffuse and
        // specular factors.
        floats(light2Attribute, 3, sizeof(Detail), offsetof(Detail, light) + 3 * sizeof(float));
        floats(strokeAttribute, 4, sizeof(Detail), offsetof(Detail, stroke));
        floats(dashAttribute, 1, sizeof(Detail), offsetof(Detail, dashPosition));
    }

    GLuint program(uint32_t features, Pass pass) {
        // The shader reads partOfLine only from the vertex, never from FEATURES. Leaving it out of
        // the key lets batches that differ in nothing else share a program.
        const auto [place, isNew] = programs.try_emplace({features & ~partOfLine, pass});
        if (isNew) place->second = compile(place->first.first, pass);
        return place->second;
    }
};

// Replaces the whole store, so the driver can provide fresh memory while earlier draws still read
// the old. The buffer's size then matches `values` exactly, which the light block relies on.
template <class T>
void upload(GLenum target, GLuint buffer, const std::vector<T>& values) {
    gl.BindBuffer(target, buffer);
    gl.BufferData(target, static_cast<GLsizeiptr>(values.size() * sizeof(T)), values.data(), GL_STREAM_DRAW);
}

// Sends the shape that entry() uses to clamp and divide an index. With last = 9 and step = 2,
// index 7 reads entry 3 and index 20 is first clamped to 9, giving entry 4.
void useTable(const ColorTable& table, int unit, Uniform shape) {
    table.texture->bindTo(unit);
    gl.Uniform3i(shape, table.runLength, table.last, table.step);
}

}  // namespace

// Right and bottom are exclusive. An inverted box would give a negative size, which OpenGL
// rejects, so drawBatch tests for an empty one first.
void scissor(const zkrect& box) { gl.Scissor(box.left, box.top, box.right - box.left, box.bottom - box.top); }

void drawBatch(const Batch& batch, const Target& target) {
    // Allocated and never deleted, so no destructor runs at exit. The lookup below builds a
    // Pipeline for the first batch in a context.
    static auto& pipelines = *new std::map<int, Pipeline>;  // by context
    Pipeline& pipeline = pipelines[contextNumber];
    const BatchState& state = batch.state;
    const zkrect& box = target.box;
    zkrect seen;
    // A batch clipped away entirely ends here, before any program is compiled or data uploaded.
    guiSectRect(&state.clip, &box, &seen);
    if (isEmpty(seen)) return;
    const GLuint program = pipeline.program(batch.features, target.pass);
    // A rejected program costs only the batches that need it; others are still drawn.
    if (!program) return;

    gl.UseProgram(program);
    // The viewport covers the whole target even if the box is smaller, so that places and
    // gl_FragCoord keep counting from the target's corner. The scissor does the cutting.
    gl.Viewport(0, 0, target.width, target.height);
    scissor(seen);
    gl.Uniform2f(scaleUniform, 2.f / target.width, 2.f / target.height);
    // Only programs for the lists pass declare this uniform, and setting it in another would be an
    // OpenGL error. The box turns a pixel into an index into the heads.
    if (target.pass == Pass::lists) gl.Uniform4i(boxUniform, box.left, box.top, box.right - box.left, target.capacity);
    // A feature bit promises that its state is set: the table pointers are not tested here, and
    // the shader divides by the dash period, which must not be 0.
    if (batch.features & colormapRows) useTable(*state.colormap, colormapUnit, colormapUniform);
    if (batch.features & textured) useTable(*state.texture, tableUnit, textureUniform);
    if (batch.features & dashed) gl.Uniform2ui(dashesUniform, state.dashes.bits, state.dashes.period);
    if (batch.features & lit) {
        // The shader counts the lights by the size of this buffer. Seven records leave four after
        // the fixed three, which makes two lights.
        upload(GL_SHADER_STORAGE_BUFFER, pipeline.light, state.light);
        gl.BindBufferBase(GL_SHADER_STORAGE_BUFFER, lightBinding, pipeline.light);
    }
    upload(GL_ARRAY_BUFFER, pipeline.vertices, batch.vertices);
    const bool hasDetails = batch.features & detailed;
    if (hasDetails) upload(GL_ARRAY_BUFFER, pipeline.details, batch.details);
    // Without details the detail buffer may be shorter than the vertices, so its attributes must
    // be off. The setting stays in the vertex array, so it is made again for each batch.
    for (Attribute attribute : {light1Attribute, light2Attribute, strokeAttribute, dashAttribute})
        (hasDetails ? gl.EnableVertexAttribArray : gl.DisableVertexAttribArray)(attribute);
    // Every three vertices make a triangle, so the batch must hold whole triangles, with one
    // Detail for each vertex if it has details.
    gl.DrawArrays(GL_TRIANGLES, 0, static_cast<GLsizei>(batch.vertices.size()));
}

}  // namespace qv::opengl
