#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

class Mesh;
class SeededRandom;

// Models that ship with the game: plants, stones, things to wear. Any of them may be missing, so callers need a
// fallback.
class ArtLibrary {
public:
    using Models = std::vector<std::unique_ptr<Mesh>>;

    static constexpr float RimDesignRadius = 7.5f; // radius of the island that the rim fits without scaling

    ArtLibrary();
    ~ArtLibrary();

    std::unique_ptr<Mesh> NorbleBody, ArenaRim;
    Models Flowers, Rocks, Moss;
    Models Cosmetics; // hats and other things to wear, looked up by name

    // Null when no models ship. Loaded at the first call.
    static const ArtLibrary* Instance();
    static bool IsUsable(const Mesh* mesh);
    // A random model. Null when the chosen one is unusable, even if others would do.
    static const Mesh* Pick(const Models& models, SeededRandom& random);
    static void ResetStatics();

    // Reads a Wavefront file with vertex colours. Each object's name starts with the list it belongs to: "Rocks_Flat".
    static std::unique_ptr<ArtLibrary> Read(std::string_view text);
};
