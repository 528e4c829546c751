// Printed files as pictures, through the programs that users read them with. Link PkgConfig::WINDOW.
#pragma once

#include <png.h>

#include "tests/support/scratch_folder.h"
#include "tests/support/test_host.h"

// Reads a file in the folder with the reader for its extension. Pages are drawn at 150 dots an inch, as a printed PNG
// is.
inline HostPicture pictureOfFile(const ScratchFolder& folder, std::string name) {
    const std::map<std::string, std::string> readers = {
        {".pdf", "pdftoppm -r 150 -png -singlefile " + name + " read"},
        {".ps", "gs -q -dSAFER -r150 -sDEVICE=png16m -dTextAlphaBits=4 -dGraphicsAlphaBits=4 -o read.png " + name},
        {".svg", "rsvg-convert -b white -d 150 -p 150 -o read.png " + name}};
    if (const auto reader = readers.find(name.substr(name.rfind('.'))); reader != readers.end()) {
        folder.run(reader->second);
        name = "read.png";
    }
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    EXPECT_TRUE(png_image_begin_read_from_file(&image, (folder / name).c_str())) << name;
    image.format = PNG_FORMAT_BGRA;
    HostPicture read = {int(image.width), int(image.height), std::vector<uint32_t>(image.width * image.height)};
    png_image_finish_read(&image, nullptr, read.pixels.data(), 0, nullptr);
    for (uint32_t& pixel : read.pixels) pixel &= 0xffffff;
    return read;
}

// A second reader for PDF files, as other programs leave out what their standard does not ask for.
inline HostPicture pictureInMupdf(const ScratchFolder& folder, const std::string& name) {
    folder.run("mutool draw -q -r 150 -o read.png " + name);
    return pictureOfFile(folder, "read.png");
}
