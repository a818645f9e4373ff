#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

class Mesh;
class SeededRandom;

// Models that ship beside the program: plants, stones, things to wear. Whoever uses them can do without.
class ArtLibrary {
public:
    using Models = std::vector<std::unique_ptr<Mesh>>;

    static constexpr float RimDesignRadius = 7.5f; // of the island around which the rim fits as it is

    ArtLibrary();
    ~ArtLibrary();

    std::unique_ptr<Mesh> NorbleBody, ArenaRim;
    Models Flowers, Rocks, Moss;
    Models Cosmetics; // found by their names

    // None when it does not ship. Looked for once.
    static const ArtLibrary* Instance();
    static bool IsUsable(const Mesh* mesh);
    // One by chance; none when that one is unusable, though others may do.
    static const Mesh* Pick(const Models& models, SeededRandom& random);
    static void ResetStatics();

    // From a Wavefront file whose vertices carry colours. Objects are named after their list: "Rocks_Flat".
    static std::unique_ptr<ArtLibrary> Read(std::string_view text);
};
