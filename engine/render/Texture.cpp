/*
 * Keeps a texture's pixels in main memory and lets them be dropped and loaded again on demand.
 * Release swaps the bytes for a reader, whose presence marks the texture as released; Bytes and
 * Pixels then run it through Restore, which clears it.
 */
#include "engine/render/Texture.h"

#include <algorithm>
#include <cstring>
#include <utility>

std::size_t PixelSize(PixelFormat format) {
    return format == PixelFormat::Rgba8 ? 4 : format == PixelFormat::RgbaHalf ? 8 : 1;
}

// Sizes below 1 become 1. A texture filled in parts gets no bytes here.
Texture::Texture(std::string givenName, int w, int h, TextureSettings given)
    : name(std::move(givenName)),
      width(std::max(w, 1)),
      height(std::max(h, 1)),
      settings(given),
      bytes(given.InParts
                ? 0
                : static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * PixelSize(given.Format)) {
    Changed();
}

std::span<const std::uint8_t> Texture::Bytes() const {
    // The reader's result is a temporary that lives until Restore has copied it.
    if (IsReleased()) Restore(reader());
    return bytes;
}
std::span<std::uint8_t> Texture::Bytes() {
    std::as_const(*this).Bytes();
    return bytes;
}

std::span<Color32> Texture::Pixels() { return {reinterpret_cast<Color32*>(Bytes().data()), bytes.size() / 4}; }
std::span<const Color32> Texture::Pixels() const {
    return {reinterpret_cast<const Color32*>(Bytes().data()), bytes.size() / 4};
}
std::span<std::uint16_t> Texture::Halves() {
    return {reinterpret_cast<std::uint16_t*>(bytes.data()), bytes.size() / 2};
}

void Texture::Release(Reader readAgain) {
    std::vector<std::uint8_t>().swap(bytes); // assigning {} would not free the memory
    reader = std::move(readAgain);
}

void Texture::Restore(std::span<const Color32> pixels) const {
    if (!IsReleased()) return;
    reader = nullptr;
    bytes.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * PixelSize(settings.Format));
    // Pixels of the wrong size are ignored, which leaves the zeros from resize: transparent black.
    if (pixels.size_bytes() == bytes.size()) std::memcpy(bytes.data(), pixels.data(), bytes.size());
}

void Texture::Changed() {
    ++version;
    copy.IsStale = true;
}
