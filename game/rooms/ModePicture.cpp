/*
 * Fits a mode's picture into a rounded window, either one made by AddWindow or one that the caller
 * built.
 */
#include "game/rooms/ModePicture.h"

#include "game/menu/MenuUi.h"
#include "game/menu/ModeArt.h"
#include "game/player/ModeCatalog.h"

RectTransform& ModePicture::AddWindow(RectTransform& tile, Vec2 size) {
    constexpr Color Floor{0.1f, 0.2f, 0.55f};
    const UiKit::FaceWindow face = MenuUi::InsetForRim(UiKit::Window(KitShape::Bean, size));
    return MenuUi::PictureWindow("Picture", tile, face.CornerRadius, face.CornerRadius, Floor,
                                 {.Position = face.Area.Center(), .Size = face.Area.Size()});
}

// Prefers the thumbnail, cropped to the window's proportions, and falls back to the illustration;
// without either the window stays empty. Clearing takes the first child until none is left, so it
// relies on Destroy removing the child at once.
void ModePicture::Show(RectTransform& window, const ModeDef& mode) {
    while (window.Object().ChildCount() > 0) window.Object().Child(0).Destroy();
    const Vec2 size = window.Size();
    if (Texture* picture = ModeArt::Thumbnail(mode))
        Ui::CreateFillImage("Thumb", window, nullptr, Color::White)
            .SetTexture(Ref(picture), ModeArt::CropFor(mode, size.x / size.y));
    else if (Sprite* drawing = ModeArt::Illustration(mode))
        Ui::CreateImage("Art", window, drawing, Color::White, {.Size = Vec2(size.x)}).SetKeepsAspect(true);
}
