#include "game/rooms/invites/InviteToast.h"

#include "engine/base/Statics.h"
#include "engine/ui/CanvasGroup.h"
#include "game/backend/BackendClock.h"
#include "game/hud/ScreenWipe.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ModeArt.h"
#include "game/menu/home/HomePlaces.h"
#include "game/online/rooms/RoomInvites.h"
#include "game/online/rooms/RoomSession.h"
#include "game/player/ModeCatalog.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiToasts.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr Vec2 CardSize{1000, 176}; // size of the banner, in layout units
constexpr float Top = 108, Way = 324;

Ref<InviteToast> instance;
const Statics::Entry reset{&InviteToast::ResetStatics};

bool IsPending(const RoomInvite& invite) {
    const std::vector<RoomInvite>& pending = RoomInvites::Pending();
    return std::ranges::find(pending, invite.Id, &RoomInvite::Id) != pending.end();
}
} // namespace

void InviteToast::Ensure(MainMenu& menu) {
    if (!instance) {
        RectTransform& root = Ui::CreateRect("InviteToast", UiRoot::PopupLayer(), {});
        Ui::Stretch(root);
        instance = root.Object().Add<InviteToast>();
        instance->Build();
    }
    instance->menu = menu;
}

const RoomInvite* InviteToast::Showing() { return instance && instance->hasInvite ? &instance->shown : nullptr; }

void InviteToast::ResetStatics() { instance = nullptr; }

void InviteToast::Build() {
    constexpr Vec2 PictureSize{200, 126};
    constexpr float TextStart = 250;
    RectTransform& area = UiRoot::SafeArea(*Object().Get<RectTransform>());
    card = Ui::CreateRect("Card", area, Ui::At(Ui::Top, {0, -Top}, CardSize));
    group = card->Object().Add<CanvasGroup>();
    // A golden rim makes the banner stand out against every page.
    Ui::CreatePanel("Rim", *card, UiArt::Gold, {.Size = CardSize + 14.0f});
    Ui::CreatePanel("Bg", *card, MenuUi::TileOf(UiArt::Purple), {.Size = CardSize}).Art.SetCatchesPointers(true);
    RectTransform& window =
        MenuUi::PictureWindow("Picture", *card, 26, 26, {0.2f, 0.1f, 0.5f}, Ui::At(Ui::Left, {28, 3}, PictureSize));
    picture = Ui::CreateFillImage("Mode", window, nullptr, Color::White);
    Image& badge =
        Ui::CreateDisc("Badge", *card, UiArt::Gold, {.Anchor = Ui::TopLeft, .Position = {38, -32}, .Size = Vec2(76)});
    badge.Object().Add<UiOverhang>();
    Ui::CreateIcon("Icon", badge.Rect(), UiIcon::Mail, {.Position = {0, 3}, .Size = Vec2(34)});

    title = Ui::CreateLabel("Title", *card, {}, {UiTheme::PillLook(), 36, Ui::LeftOnCapitals, 0.6f},
                            Ui::At(Ui::Left, {TextStart, 40}, {CardSize.x - TextStart - 40, 46}));
    Label& detail = Ui::CreateLabel("Detail", *card, {}, {UiTheme::BodyOnDark(), 25, Ui::LeftOfCenter, 0.6f},
                                    Ui::At(Ui::Left, {TextStart, -28}, {276, 34}));
    MenuUi::LiveText(detail, [this] { return Detail(); });
    join = Ui::CreateButton("Join", *card, {"invite.join", UiArt::Green, UiIcon::Check},
                            Ui::At(Ui::Right, {-260, -28}, {200, 68}));
    join->Clicked = [this] { Join().Detach(); };
    Ui::CreateButton("Decline", *card, {"invite.decline", UiArt::Red, UiIcon::Close},
                     Ui::At(Ui::Right, {-34, -28}, {214, 68}))
        .Clicked = [this] { Decline(); };
    card->Object().SetActive(false);
    RoomInvites::Arrived.Add(this, [this](const RoomInvite& invite) { queue.push_back(invite); });
    RoomInvites::Changed.Add(this, [this] { ForgetWithdrawn(); });
}

void InviteToast::ForgetWithdrawn() {
    std::erase_if(queue, [](const RoomInvite& invite) { return !IsPending(invite); });
    if (hasInvite && !IsPending(shown)) Hide();
}

void InviteToast::Hide() { hasInvite = false; }

// Invitations are shown only where the player can accept them and nothing covers the banner.
bool InviteToast::CanShow() const {
    return menu && (menu->IsHome() || menu->CurrentPage()) && !menu->Busy() && !ScreenWipe::Running()
           && !UiPopups::AnyOpen() && !RoomSession::IsStarting();
}

void InviteToast::Show(RoomInvite invite) {
    LocalizedText::Bind(*title, "invite.title", {invite.HostName});
    const ModeDef* mode = ModeCatalog::Find(invite.Mode);
    Texture* const art = mode ? ModeArt::Thumbnail(*mode) : nullptr;
    picture->Object().SetActive(art != nullptr);
    if (art) picture->SetTexture(art, ModeArt::CropFor(*mode, picture->Rect().Size().x / picture->Rect().Size().y));
    shown = std::move(invite);
    hasInvite = true;
    shownFor = 0;
    slide = UiSpring(0);
    Sfx::Play(SfxId::ToastReward);
    Haptics::Play(Haptics::Kind::Success);
}

std::string InviteToast::Detail() const {
    const ModeDef* mode = ModeCatalog::Find(shown.Mode);
    return Loc::Format("invite.detail",
                       {mode ? Loc::Get(mode->NameKey) : shown.Mode, shown.Players,
                        std::max(shown.Capacity, shown.Players), RoomInvites::TimeLeft(shown.ExpiresUtc)});
}

void InviteToast::Update() {
    const std::int64_t now = BackendClock::NowUtc();
    std::erase_if(queue, [now](const RoomInvite& invite) { return invite.ExpiresUtc <= now; });
    if (hasInvite && shown.ExpiresUtc <= now) Hide();
    const bool canShow = CanShow();
    if (!hasInvite && !queue.empty() && canShow) {
        RoomInvite newest = std::move(queue.back());
        queue.pop_back();
        Show(std::move(newest));
    }
    Move(hasInvite && canShow);
}

void InviteToast::Move(bool visible) {
    const float dt = UiFx::FrameTime(0.1f);
    const float place = Clamp01(slide.Step(visible ? 1 : 0, 260, 22, dt));
    card->Object().SetActive(visible || place >= 0.02f);
    if (!card->Object().IsActive()) return;
    // The join button is disabled while another room request is running: joining would fail.
    join->SetInteractable(!RoomSession::Busy());
    shownFor += dt;
    card->SetPosition({0, Way * (1 - place) - Top});
    card->SetScale(0.9f + 0.1f * place);
    group->SetAlpha(Clamp01(1.4f * place));
    group->SetCatchesPointers(visible && place > 0.5f);
    if (visible && UiFx::IdleAllowed())
        // Sways the banner by up to 0.6 degrees.
        card->SetRotation(0.6f * Clamp01(shownFor - 0.4f) * std::sin(3.2f * shownFor));
}

// AcceptAsync() removes the invitation from the pending ones, and that hides the banner.
Task<> InviteToast::Join() {
    if (!hasInvite || RoomSession::Busy()) co_return;
    const bool isIn = co_await RoomInvites::AcceptAsync(shown);
    if (!isIn || !menu) co_return;
    UiToasts::ShowKey("room.joined_toast", ToastKind::Success, {RoomSession::Code()});
    menu->CancelMatchmaking(); // ends a search for a match that the player may have started meanwhile
    HomePlaces::Open(*menu, HomePlace::Room);
}

void InviteToast::Decline() {
    if (std::exchange(hasInvite, false)) RoomInvites::DeclineAsync(shown).Detach();
}
