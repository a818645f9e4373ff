/*
 * Draws one icon for each hat and accessory, hats first. A toy's two parts are joined at its pivot
 * and refined, and only then measured as seen from the view, which gives the middle and width of
 * its portrait.
 */
#include "tools/models/ModelPictures.h"
#include "tools/models/Wardrobe.h"

#include <algorithm>

namespace {
constexpr float Room = 1.16f; // size of the picture, relative to the item in it

ModelPicture IconOf(const Toy& toy, Quat view) {
    Shape form = toy.Form;
    form += toy.Part.At(toy.Pivot);
    form = form.Finer().Finer();
    Vec3 low(1e9f), high(-1e9f);
    for (const Vec3& point : form.Points) {
        low = glm::min(low, view * point);
        high = glm::max(high, view * point);
    }
    // The middle was measured in view space, so the conjugate of the view turns it back into model
    // space.
    Portrait art(view, glm::conjugate(view) * ((low + high) / 2.0f), std::max(high.x - low.x, high.y - low.y) * Room);
    art.Add(form);
    return {toy.Name, art};
}
} // namespace

std::vector<ModelPicture> MakeItemIcons() {
    std::vector<ModelPicture> icons;
    for (const Toy& hat : MakeHats()) icons.push_back(IconOf(hat, Euler(-16, 0, 0) * Euler(0, -20, 0)));
    for (const Toy& accessory : MakeAccessories()) icons.push_back(IconOf(accessory, Euler(-4, 0, 0)));
    return icons;
}
