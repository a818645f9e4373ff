#pragma once

#include "engine/base/Math.h"
#include "engine/base/Task.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

class Sprite;
class Texture;

// Pictures that ship, as sprites by resource path, named after the file. Each path is looked for once.
class SpriteCache {
public:
    // The warning comes before the path of a picture that is missing.
    explicit SpriteCache(std::string missingWarning, Vec2 pivot = {0.5f, 0.5f});
    ~SpriteCache();

    // None when there is no such picture. Load says so in the log, once for each path.
    Sprite* Find(std::string_view path);
    Sprite* Load(std::string_view path);
    // Reads one on another thread, so that the first look takes no time.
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
    std::map<std::string, Entry, std::less<>> entries;
};
