#pragma once

#include "engine/base/Task.h"
#include "engine/render/Picture.h"
#include "engine/render/Texture.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <span>
#include <stop_token>
#include <string_view>
#include <vector>

// Reads PNG, JPEG and WebP files, and writes the first two.
namespace ImageFile {
// Recognises the format by the first bytes. If the data is damaged or has more than 64 million pixels, it logs an error
// with the given name and returns none.
std::optional<Picture> Decode(std::span<const std::uint8_t> bytes, std::string_view name);
std::vector<std::uint8_t> EncodePng(const Picture& picture);
std::vector<std::uint8_t> EncodeJpeg(const Picture& picture, int quality); // JPEG quality from 1 to 100

// Loads a picture from the game's resources. Null if it is missing or damaged.
std::unique_ptr<Texture> Load(std::string_view resourcePath, TextureSettings settings = {});
// Decodes a picture on another thread, so that the next Load of it takes no time.
Task<> Prepare(std::string resourcePath);
std::optional<Picture> Read(const std::string& resourcePath);
// Reads the picture on another thread, then calls back on the main thread. Calls back at once if there is no such file.
void ReadLater(std::string resourcePath, std::function<void(std::optional<Picture>)> done, std::stop_token stop = {});

// Saves a picture on another thread. An existing file is replaced only when the new one is complete. Names that end in
// .jpg or .jpeg become JPEG files, all others PNG. Returns false and logs an error on failure.
Task<bool> Save(std::filesystem::path path, Picture picture, int jpegQuality = 95);
// Waits until all pictures are saved. Called before the program ends.
void FinishSaving();
void ResetStatics();
} // namespace ImageFile
