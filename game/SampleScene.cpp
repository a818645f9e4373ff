/*
 * Shows an island and a button that is built in code, down to the pixels of its plate. Update
 * moves the island on by the frame's time. A press shrinks the button until it is released, and a
 * click starts Hop, a task that runs beside Update and sets the creatures' height anew in each
 * frame.
 */
#include "game/SampleScene.h"

#include "engine/base/Clock.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"

#include <cmath>

namespace {
constexpr float HopSeconds = 0.6f, HopHeight = 1.2f;
constexpr int PlateSize = 96;          // pixels
constexpr float Corner = 34, Lip = 10; // of the plate, in its pixels

struct PressPlate final : Component, PressHandler, ReleaseHandler, ClickHandler {
    // Must be set before the first click, since calling an empty std::function throws.
    std::function<void()> Clicked;

    void Sink(float scale) { Object().Get<RectTransform>()->SetScale(scale); }
    void PointerPressed(const PointerEvent&) override { Sink(0.94f); }
    void PointerReleased(const PointerEvent&) override { Sink(1); }
    void PointerClicked(const PointerEvent&) override { Clicked(); }
};

// How far a pixel lies inside a rounded square that begins at this height.
float Inside(Vec2 pixel, float foot) {
    const Vec2 half = Vec2(PlateSize, PlateSize - foot) * 0.5f;
    // Measured from the centre of the corner's circle. With foot 10, pixel (48.5, 10.5) gives
    // beyond.y = 42.5 - 43 + 34 = 33.5 and so lies 0.5 inside. The result never exceeds Corner and
    // is negative outside.
    const Vec2 beyond = glm::abs(pixel - Vec2(half.x, foot + half.y)) - half + Corner;
    return Corner - glm::length(glm::max(beyond, Vec2(0.0f)));
}

// A candy plate: its face stands on a darker lip and is lit from above.
std::unique_ptr<Sprite> PaintPlate(Color face) {
    auto art = std::make_unique<Texture>("Plate", PlateSize, PlateSize, TextureSettings{.Mips = true});
    for (int y = 0; y < PlateSize; ++y)
        for (int x = 0; x < PlateSize; ++x) {
            const Vec2 pixel = Vec2(x, y) + 0.5f;
            const Color lip = Lerp(face, Color::Black, 0.45f);
            // The white is limited to a rim seven pixels wide and fades towards the bottom with
            // pixel.y.
            const Color lit =
                Lerp(face, Color::White, 0.45f * Clamp01(1 - Inside(pixel, Lip) / 7) * pixel.y / PlateSize);
            art->Pixels()[static_cast<std::size_t>(y * PlateSize + x)] =
                Color32(Lerp(lip, lit, Inside(pixel, Lip)).WithAlpha(Clamp01(Inside(pixel, 0))));
        }
    return std::make_unique<Sprite>("Plate", std::move(art), 100.0f,
                                    SpriteBorder{Corner, Corner + Lip, Corner, Corner});
}
} // namespace

void SampleScene::Start() {
    island.LookAtMatch();
    AddButton();
}

void SampleScene::Update() { island.Move(Clock::Delta()); }

void SampleScene::AddButton() {
    RectTransform& button = RectTransform::Create("Hop", Canvas::Create("Canvas", nullptr, 0).Rect());
    button.SetAnchor({1, 0});
    // The pivot is the centre, so the button's right edge lies 190 - 140 = 50 units from the
    // canvas's right side, and its lower edge 100 - 54 = 46 above the bottom.
    button.SetPosition({-190, 100});
    button.SetSizeDelta({280, 108});
    plate = PaintPlate({0.30f, 0.78f, 0.22f});
    Image& art = button.Object().Add<Image>();
    art.SetSprite(*plate);
    art.SetSliced(true);
    art.SetCatchesPointers(true);
    button.Object().Add<PressPlate>().Clicked = [this] { Hop().Detach(); };

    headline = std::make_unique<Material>("Headline", Font::Get(FontRole::Display).OwnMaterial());
    headline->SetKeyword("OUTLINE_ON", true);
    headline->Set(PropertyId("_FaceDilate"), 0.25f);
    headline->Set(PropertyId("_OutlineWidth"), 0.25f);
    headline->Set(PropertyId("_OutlineColor"), Color(0.05f, 0.22f, 0.08f));
    RectTransform& text = RectTransform::Create("Text", button);
    text.SetAnchors({0, 0}, {1, 1});
    // Leaves out the lip, so that the text is centred on the face.
    text.SetOffsets({0, Lip}, {0, 0});
    Label& label = text.Object().Add<Label>();
    label.SetText("Hop!");
    label.SetStyle(
        {.Face = Font::Get(FontRole::Display), .Size = 52, .Align = TextAlign::Center, .Anchor = TextAnchor::Capline});
    label.SetLook(*headline);
}

Task<> SampleScene::Hop() {
    for (float share = 0; share < 1;) {
        co_await NextFrame();
        // The limit to 1 makes the last step end at height 0. Halfway, 1.2 * 4 * 0.5 * 0.5 gives
        // the full HopHeight.
        share = std::min(share + Clock::Delta() / HopSeconds, 1.0f);
        for (const auto& object : Scene::Roots()) {
            const Vec3 place = object->Position();
            if (object->Name() == "Creature")
                object->SetPosition({place.x, HopHeight * 4 * share * (1 - share), place.z});
        }
    }
}
