/*
 * Asks for consent in a popup and passes the choice to Privacy. The two footer buttons record a
 * yes or a no; the close handler records a no if nothing has been asked or answered by then, and
 * afterwards runs the caller's callback. A shared reference to the popup answers IsOpen; Open sets
 * it, and closing or ResetStatics clears it.
 */
#include "game/social/account/PrivacyConsentPopup.h"

#include "engine/base/Statics.h"
#include "game/diagnostics/Analytics.h"
#include "game/online/Privacy.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"

#include <fmt/format.h>

namespace {
Ref<UiPopup> open;
const Statics::Entry reset{&PrivacyConsentPopup::ResetStatics};

void AddPurpose(RectTransform& body, int index, std::string_view key, UiIcon icon) {
    constexpr float First = 232, Pitch = 56, Width = 660, Height = 48, TextStart = 62, Ball = 36;
    // Rows hang from the top of the body, one pitch apart: index 0 lies at y = -232, index 2 at
    // -232 - 2 * 56 = -344.
    const float y = -First - Pitch * static_cast<float>(index);
    RectTransform& row =
        Ui::CreateInset(fmt::format("Row{}", index), body, false, 20, Ui::At(Ui::Top, {0, y}, {Width, Height})).Rect();
    Image& ball =
        Ui::CreateDisc("Ball", row, UiArt::Purple, {.Anchor = Ui::Left, .Position = {34, 0}, .Size = Vec2(Ball)});
    Ui::CreateIcon("Icon", ball.Rect(), icon, {.Position = {0, 1}, .Size = Vec2(0.52f * Ball)});
    Ui::CreateLocLabel("Label", row, key, {UiTheme::BodyOnLight(), 23, Ui::LeftOfCenter, 0.7f},
                       Ui::At(Ui::Left, {TextStart, 0}, {Width - TextStart - 20, Height}));
}

void AddPage(RectTransform& body, const char* name, const UiButtonFace& face, float aside, void (*show)()) {
    Ui::CreateButton(name, body, face,
                     {.Anchor = Ui::Bottom,
                      .Pivot = Ui::Bottom,
                      .Position = {aside, 4},
                      .Size = Ui::ButtonArea(UiButtonSize::Small, 230)})
        .Clicked = show;
}
} // namespace

UiPopup& PrivacyConsentPopup::Open(std::function<void()> done) {
    constexpr float LockSize = 72, Aside = 124;
    UiPopup& popup = UiPopup::Open("Consent", "privacy.consent_title", UiArt::CardStyle, {820, 690}, 92);
    open = popup;
    // With dismissal and the close button both off, the footer's two answers are the player's way
    // out.
    popup.Dismissable = false;
    popup.CloseButton().SetVisible(false);

    RectTransform& body = popup.Body();
    Image& ball = Ui::CreateDisc("Lock", body, UiArt::Teal, Ui::At(Ui::Top, {0, 0}, Vec2(LockSize)));
    Ui::CreateIcon("Icon", ball.Rect(), UiIcon::Lock, {.Position = {0, 2}, .Size = Vec2(0.54f * LockSize)});
    Ui::CreateLocLabel("Text", body, "privacy.consent_text",
                       {.Look = UiTheme::BodyOnDark(), .Size = 25, .Lies = Ui::Centered, .Least = 0.75f, .Wraps = true},
                       Ui::At(Ui::Top, {0, -LockSize - 18}, {732, 126}));
    AddPurpose(body, 0, "privacy.analytics", UiIcon::Info);
    AddPurpose(body, 1, "privacy.diagnostics", UiIcon::Alert);
    AddPurpose(body, 2, "privacy.personalized_ads", UiIcon::Play);
    // The offsets of -124 and 124 put the two small buttons side by side around the middle of the
    // body's lower edge.
    AddPage(body, "Policy", {"privacy.policy", UiArt::Teal, UiIcon::Globe}, -Aside, &Privacy::OpenPrivacy);
    AddPage(body, "Terms", {"privacy.terms", UiArt::Teal, UiIcon::Info}, Aside, &Privacy::OpenTerms);

    popup.AddFooterButtons(
        {{"privacy.consent_essential", UiArt::White, [] { Privacy::Answer(false); }, true, UiIcon::Close},
         {"privacy.consent_accept", UiArt::Green, [] { Privacy::Answer(true); }, true, UiIcon::Check}});
    // The order matters. The reference is cleared first, so IsOpen() is already false when `done`
    // runs, and the fallback answer is given before `done`, so the callback doesn't run ahead of
    // it.
    popup.Closed = [done = std::move(done)] {
        open = nullptr;
        if (!Privacy::ConsentAsked()) Privacy::Answer(false);
        if (done) done();
    };
    Analytics::Screen("consent");
    return popup;
}

bool PrivacyConsentPopup::IsOpen() { return static_cast<bool>(open); }
void PrivacyConsentPopup::ResetStatics() { open = nullptr; }
