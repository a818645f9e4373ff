#include "engine/text/ShapedText.h"

#include "engine/text/Markup.h"
#include "engine/text/TextShaper.h"

#include <unordered_map>

namespace {
constexpr std::size_t Kept = 1024; // number of cached texts in each of the two generations

struct Known {
    std::string Text, Language;
    std::shared_ptr<const ShapedText> Shaped;
};
// When the young generation is full, it becomes the old one. Texts that are used again move to the young one; the rest
// of the old one is dropped at the next change.
struct Cache {
    std::unordered_multimap<std::size_t, Known> Young, Old;
    TextShaper Shaper;
};
std::unique_ptr<Cache> cache;
} // namespace

std::shared_ptr<const ShapedText> ShapedText::Of(std::string_view text, FontRole role, std::string_view language,
                                                 bool rightToLeft, bool markup) {
    if (!cache) cache = std::make_unique<Cache>();
    const std::size_t way = (role == FontRole::Body ? 1u : 0u) | (rightToLeft ? 2u : 0u) | (markup ? 4u : 0u);
    const std::size_t key =
        (std::hash<std::string_view>()(text) * 31 + std::hash<std::string_view>()(language)) * 8 + way;
    for (auto* generation : {&cache->Young, &cache->Old}) {
        const auto [first, last] = generation->equal_range(key);
        for (auto known = first; known != last; ++known) {
            if (known->second.Text != text || known->second.Language != language) continue;
            std::shared_ptr<const ShapedText> shaped = known->second.Shaped;
            if (generation == &cache->Old) cache->Young.insert(cache->Old.extract(known));
            return shaped;
        }
    }
    const auto shaped = std::make_shared<ShapedText>();
    if (markup)
        ReadMarkup(text, shaped->Shown, shaped->Spans);
    else
        shaped->Shown = text;
    cache->Shaper.Shape(*shaped, role, language, rightToLeft);
    if (cache->Young.size() >= Kept) {
        cache->Old = std::move(cache->Young);
        cache->Young.clear();
    }
    cache->Young.emplace(key, Known{std::string(text), std::string(language), shaped});
    return shaped;
}

void ShapedText::ForgetAll() { cache.reset(); }
