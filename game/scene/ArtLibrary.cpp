#include "game/scene/ArtLibrary.h"

#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/render/Mesh.h"
#include "engine/store/Resources.h"

#include <array>
#include <fmt/format.h>
#include <map>

namespace {
constexpr std::string_view ResourcePath = "Quorbel/ArtLibrary";

std::unique_ptr<ArtLibrary> instance;
bool isLoaded = false;
const Statics::Entry reset{&ArtLibrary::ResetStatics};

std::string_view TakeWord(std::string_view& line) {
    line.remove_prefix(std::min(line.find_first_not_of(" \t\r"), line.size()));
    const std::string_view word = line.substr(0, line.find_first_of(" \t\r"));
    line.remove_prefix(word.size());
    return word;
}

template <std::size_t Count> std::array<float, Count> TakeNumbers(std::string_view& line, float otherwise) {
    std::array<float, Count> numbers;
    for (float& number : numbers) number = Parse::Float(TakeWord(line)).value_or(otherwise);
    return numbers;
}

// Reads a Wavefront file, one object after the other. z is negated, because the file's coordinates are right-handed and
// the game's are left-handed.
class WavefrontReader {
public:
    explicit WavefrontReader(ArtLibrary& into) : library(into) {}

    void Read(std::string_view line) {
        const std::string_view kind = TakeWord(line);
        if (kind == "o") {
            Finish();
            name = TakeWord(line);
        } else if (kind == "v") {
            const auto [x, y, z, r, g, b, a] = TakeNumbers<7>(line, 1);
            positions.emplace_back(x, y, -z);
            colors.emplace_back(r, g, b, a);
        } else if (kind == "vn") {
            const auto [x, y, z] = TakeNumbers<3>(line, 0);
            normals.emplace_back(x, y, -z);
        } else if (kind == "vt") {
            const auto [x, y] = TakeNumbers<2>(line, 0);
            uvs.emplace_back(x, y, 0);
        } else if (kind == "f") {
            ReadFace(line);
        }
    }

    void Finish() {
        if (!triangles.empty()) Keep();
        corners.clear();
        triangles.clear();
        known.clear();
    }

private:
    using Corner = std::array<int, 3>; // indices of position, texture coordinate and normal, counted from 1; 0 for none

    void ReadFace(std::string_view line) {
        std::vector<std::uint32_t> face;
        for (std::string_view word = TakeWord(line); !word.empty(); word = TakeWord(line)) {
            Corner corner{};
            for (int& part : corner) {
                const std::size_t end = std::min(word.find('/'), word.size());
                part = Parse::Int(word.substr(0, end)).value_or(0);
                word.remove_prefix(std::min(end + 1, word.size()));
            }
            const auto within = [](int number, std::size_t count) {
                return number >= 0 && static_cast<std::size_t>(number) <= count;
            };
            if (corner[0] == 0 || !within(corner[0], positions.size()) || !within(corner[1], uvs.size())
                || !within(corner[2], normals.size())) {
                Log::Warning(fmt::format("[Quorbel] ArtLibrary: {} refers to corners that are not there", name));
                return;
            }
            const auto [place, isNew] = known.try_emplace(corner, static_cast<std::uint32_t>(corners.size()));
            if (isNew) corners.push_back(corner);
            face.push_back(place->second);
        }
        for (std::size_t next = 2; next < face.size(); ++next)
            triangles.insert(triangles.end(), {face[0], face[next - 1], face[next]});
    }

    void Keep() {
        const std::size_t split = std::min(name.find('_'), name.size());
        auto mesh = std::make_unique<Mesh>(name.substr(std::min(split + 1, name.size())));
        std::vector<Vec3> shape, facing, details;
        std::vector<Color> paint;
        for (const auto& [position, uv, normal] : corners) {
            shape.push_back(positions[static_cast<std::size_t>(position) - 1]);
            paint.push_back(colors[static_cast<std::size_t>(position) - 1]);
            details.push_back(uv ? uvs[static_cast<std::size_t>(uv) - 1] : Vec3(0.0f));
            facing.push_back(normal ? normals[static_cast<std::size_t>(normal) - 1] : Up);
        }
        mesh->SetPositions(shape);
        mesh->SetNormals(facing);
        mesh->SetColors(paint);
        mesh->SetUvs(details);
        mesh->SetTriangles(triangles);
        mesh->RecalculateBounds();

        const std::string_view list = std::string_view(name).substr(0, split);
        if (list == "Flowers")
            library.Flowers.push_back(std::move(mesh));
        else if (list == "Rocks")
            library.Rocks.push_back(std::move(mesh));
        else if (list == "Moss")
            library.Moss.push_back(std::move(mesh));
        else if (list == "Cosmetics")
            library.Cosmetics.push_back(std::move(mesh));
        else if (name == "ArenaRim")
            library.ArenaRim = std::move(mesh);
        else if (name == "NorbleBody")
            library.NorbleBody = std::move(mesh);
        else
            Log::Warning(fmt::format("[Quorbel] ArtLibrary: nobody knows what {} is for", name));
    }

    ArtLibrary& library;
    std::string name;
    std::vector<Vec3> positions, normals, uvs;
    std::vector<Color> colors;
    std::vector<Corner> corners;
    std::vector<std::uint32_t> triangles;
    std::map<Corner, std::uint32_t> known;
};
} // namespace

ArtLibrary::ArtLibrary() = default;
ArtLibrary::~ArtLibrary() = default;

std::unique_ptr<ArtLibrary> ArtLibrary::Read(std::string_view text) {
    auto library = std::make_unique<ArtLibrary>();
    WavefrontReader reader(*library);
    while (!text.empty()) {
        const std::size_t end = std::min(text.find('\n'), text.size());
        reader.Read(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    reader.Finish();
    return library;
}

const ArtLibrary* ArtLibrary::Instance() {
    if (isLoaded) return instance.get();
    isLoaded = true;
    if (const auto text = Resources::Text(ResourcePath))
        instance = Read(*text);
    else
        Log::Warning("[Quorbel] ArtLibrary bulunamadı; prosedürel modeller kullanılıyor (Quorbel > Modelleri Bağla).");
    return instance.get();
}

bool ArtLibrary::IsUsable(const Mesh* mesh) { return mesh && !mesh->Positions().empty(); }

const Mesh* ArtLibrary::Pick(const Models& models, SeededRandom& random) {
    if (models.empty()) return nullptr;
    const Mesh* mesh = models[static_cast<std::size_t>(random.Next(static_cast<int>(models.size())))].get();
    return IsUsable(mesh) ? mesh : nullptr;
}

void ArtLibrary::ResetStatics() {
    instance.reset();
    isLoaded = false;
}
