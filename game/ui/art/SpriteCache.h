#pragma once

#include "engine/base/Math.h"
#include "engine/base/Task.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

class Sprite;
class Texture;

// Loads shipped pictures by resource path and keeps them as sprites, named after the file. Looks for each path once.
class SpriteCache {
public:
    enum class Use { Anywhere, Menu }; // pictures of the menu rest during a match, see IdlePictures
    // The warning is logged in front of the path of a missing picture.
    explicit SpriteCache(std::string missingWarning, Vec2 pivot = {0.5f, 0.5f}, Use use = Use::Anywhere);
    ~SpriteCache();

    // Both return null when there is no such picture; Load also logs a warning, once per path.
    Sprite* Find(std::string_view path);
    Sprite* Load(std::string_view path);
    // Reads a picture on another thread, so that the first Find or Load does not stall the frame.
    Task<> Prepare(std::string path);
    void Clear();

private:
    struct Entry {
        std::unique_ptr<Texture> Image;
        std::unique_ptr<Sprite> Shown;
        bool Reported = false;
    };
    Entry& Look(std::string_view path);

    std::string warning;
    Vec2 pivot;
    Use use;
    std::map<std::string, Entry, std::less<>> entries;
};
