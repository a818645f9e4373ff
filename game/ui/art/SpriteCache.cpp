/*
 * Each request goes through Look, which loads a path on first use and stores the entry even when
 * loading failed, so a missing picture costs one attempt until Clear.
 */
#include "game/ui/art/SpriteCache.h"

#include "engine/base/Log.h"
#include "engine/render/IdlePictures.h"
#include "engine/render/ImageFile.h"
#include "engine/render/Sprite.h"

#include <fmt/format.h>

SpriteCache::SpriteCache(std::string missingWarning, Vec2 middle, Use where)
    : warning(std::move(missingWarning)), pivot(middle), use(where) {}
SpriteCache::~SpriteCache() = default;

SpriteCache::Entry& SpriteCache::Look(std::string_view path) {
    if (const auto known = entries.find(path); known != entries.end()) return known->second;
    Entry& entry = entries[std::string(path)];
    entry.Image = ImageFile::Load(path);
    if (entry.Image) {
        if (use == Use::Menu) IdlePictures::Add(*entry.Image);
        const Rect whole{0, 0, static_cast<float>(entry.Image->Width()), static_cast<float>(entry.Image->Height())};
        // Without a slash, rfind returns npos, and npos + 1 wraps to 0, which keeps the whole path
        // as the name.
        std::string name(path.substr(path.rfind('/') + 1));
        // The sprite gets a raw pointer to the texture, so one entry owns both and destroys the
        // sprite first.
        entry.Shown = std::make_unique<Sprite>(std::move(name), entry.Image.get(), whole, pivot);
    }
    return entry;
}

Sprite* SpriteCache::Find(std::string_view path) { return path.empty() ? nullptr : Look(path).Shown.get(); }

Sprite* SpriteCache::Load(std::string_view path) {
    if (path.empty()) return nullptr;
    Entry& entry = Look(path);
    if (!entry.Shown && !std::exchange(entry.Reported, true)) Log::Warning(fmt::format("{}{}", warning, path));
    return entry.Shown.get();
}

Task<> SpriteCache::Prepare(std::string path) {
    if (path.empty() || entries.contains(path)) co_return;
    co_await ImageFile::Prepare(path);
    Look(path);
}

// Sprites handed out earlier are destroyed here.
void SpriteCache::Clear() { entries.clear(); }
