#include <png.h>

#include <cstring>

#include "platform/base/Log.h"
#include "platform/render/Display.h"

bool Picture::WritePng(const std::string& file) const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = PNG_FORMAT_RGBA;
    if (png_image_write_to_file(&image, file.c_str(), 0, pixels.data(), 0, nullptr)) return true;
    Log::Error(std::string("Cannot write the picture: ") + image.message, file);
    return false;
}

std::unique_ptr<Picture> Picture::ReadPng(const std::string& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&image, file.c_str())) return nullptr;
    image.format = PNG_FORMAT_RGBA;
    auto picture = std::make_unique<Picture>();
    picture->width = static_cast<int>(image.width);
    picture->height = static_cast<int>(image.height);
    picture->pixels.resize(PNG_IMAGE_SIZE(image));
    if (!png_image_finish_read(&image, nullptr, picture->pixels.data(), 0, nullptr)) return nullptr;
    return picture;
}
