#pragma once

#include "engine/base/Task.h"
#include "engine/render/Picture.h"
#include "engine/render/Texture.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

// Pictures as PNG and JPEG files.
namespace ImageFile {
// Either kind, told apart by its first bytes. None, with a line in the log that names it, when it is broken
// or has more than 64 million pixels.
std::optional<Picture> Decode(std::span<const std::uint8_t> bytes, std::string_view name);
std::vector<std::uint8_t> EncodePng(const Picture& picture);
std::vector<std::uint8_t> EncodeJpeg(const Picture& picture, int quality); // 1 to 100

// A picture that ships, by resource path.
std::unique_ptr<Texture> Load(std::string_view resourcePath, TextureSettings settings = {});
// Decodes it on another thread, for whoever loads it next: then that takes no time.
Task<> Prepare(std::string resourcePath);
std::optional<Picture> Read(const std::string& resourcePath);
// On another thread; the answer comes on the main thread.
void ReadLater(std::string resourcePath, std::function<void(std::optional<Picture>)> done);

// Writes a picture beside the old file and then takes its place, on another thread. The ending decides:
// .jpg or .jpeg, else PNG. False, with a line in the log, when it could not.
Task<bool> Save(std::filesystem::path path, Picture picture, int jpegQuality = 95);
// Waits until everything stands on the disk: before the program ends.
void FinishSaving();
void ResetStatics();
} // namespace ImageFile
