// Writes the game's 3D models to a Wavefront OBJ file with vertex colours: islands, norbles, hats and accessories.
//     sculpt_art <file>
// The second texture coordinate is 1 for stone and 0 for plants; the first is unused. A vertex may have a seventh
// number, its alpha, if that isn't 1.
#include "tools/models/IslandModels.h"
#include "tools/models/Jelly.h"
#include "tools/models/Wardrobe.h"

#include <fmt/os.h>
#include <iterator>

namespace {
std::vector<Model> SculptAll() {
    std::vector<Model> all = MakeIslandModels();
    all.push_back(Jelly::Make());
    for (const auto& toys : {MakeHats(), MakeAccessories()})
        for (const Toy& toy : toys) {
            all.push_back(Shaded("Cosmetics_Cos_" + toy.Name, toy.Form));
            if (!toy.Part.Faces.empty()) all.push_back(Shaded("Cosmetics_Cos_" + toy.Name + "_Part", toy.Part));
        }
    return all;
}
} // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        fmt::print(stderr, "usage: sculpt_art <file>\n");
        return 2;
    }
    auto file = fmt::output_file(arguments[1]);
    std::size_t first = 1, number = 0;
    for (const Model& model : SculptAll()) {
        ++number;
        file.print("o {}\nvt 0 {}\n", model.Name, model.IsStone ? 1 : 0);
        // The file format is right-handed, so z is negated.
        for (const auto& [position, normal, paint, material] : model.Corners) {
            file.print("v {:.4f} {:.4f} {:.4f} {:.3f} {:.3f} {:.3f}", position.x, position.y, -position.z, paint.x,
                       paint.y, paint.z);
            if (material != 1) file.print(" {:.3f}", material);
            file.print("\nvn {:.3f} {:.3f} {:.3f}\n", normal.x, normal.y, -normal.z);
        }
        for (std::size_t corner = 0; corner < model.Triangles.size(); corner += 3) {
            file.print("f");
            for (std::size_t next = 0; next < 3; ++next)
                file.print(" {0}/{1}/{0}", first + model.Triangles[corner + next], number);
            file.print("\n");
        }
        first += model.Corners.size();
    }
}
