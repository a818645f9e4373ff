/*
 * Builds the five tabs of the settings: general, audio, graphics, privacy and about. Each Build
 * function creates a page of the same size below the tab bar, fills it at fixed offsets from the
 * page's top and returns it to the caller. Switches start with the stored value and pass changes
 * straight to the setter they were given, so there is nothing to save on closing. Where a value
 * can also change elsewhere, as with the account, quality or consent, the page subscribes to the
 * matching event and refreshes what it shows.
 */
#include "game/social/settings/SettingsPages.h"

#include "engine/app/Device.h"
#include "game/backend/IAuthService.h"
#include "game/diagnostics/CrashReporter.h"
#include "game/diagnostics/Performance.h"
#include "game/menu/NorbleAvatar.h"
#include "game/online/OnlineServices.h"
#include "game/online/Privacy.h"
#include "game/player/GameSettings.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/social/account/AccountPopup.h"
#include "game/social/account/NamePickerPopup.h"
#include "game/social/safety/PlayerSafetyPopups.h"
#include "game/social/settings/LanguagePicker.h"
#include "game/social/settings/QualityPicker.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"
#include "game/ui/UiToggle.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/text/LocalizedText.h"

#include <array>
#include <fmt/format.h>

namespace {
constexpr Vec2 PageSize{832, 364}; // size of a settings tab, in layout units
constexpr float Width = PageSize.x;

// Offsets on a page count downwards from its top as negative numbers, so content should stay
// between 0 and -364.
RectTransform& Page(RectTransform& body, const char* name) {
    constexpr float BelowTabs = 74;
    return Ui::CreateRect(name, body, Ui::At(Ui::Top, {0, -BelowTabs}, PageSize));
}

void SectionHeader(RectTransform& page, std::string_view key, UiIcon icon, float y) {
    constexpr float Height = 40, TextStart = 44;
    // The icon is placed by its centre, the heading by its top left corner. Half the height is
    // subtracted so that both share a middle line. The icon covers 6 to 34, ahead of the text at
    // 44.
    Ui::CreateIcon("Icon", page, icon, {.Anchor = Ui::TopLeft, .Position = {20, y - Height / 2}, .Size = Vec2(28)});
    Ui::CreateLocLabel("Section", page, key, {UiTheme::HeadingOnCard(), 30, Ui::LeftOnCapitals, 0.7f},
                       Ui::At(Ui::TopLeft, {TextStart, y}, {Width - TextStart, Height}));
}

// Creates the label without text; the callers bind one to it, which keeps it translated when the
// language changes.
Label& Note(RectTransform& page, const char* name, const UiPlace& place, TextPlace lies, bool wraps) {
    Label& note = Ui::CreateLabel(
        name, page, {}, {.Look = UiTheme::BodyOnDark(), .Size = 20, .Lies = lies, .Least = 0.7f, .Wraps = wraps},
        place);
    note.SetTint(Color::White.WithAlpha(0.85f));
    return note;
}

// The value is used only as the starting position. The setter is a plain function pointer, so it
// can't carry any state of the page.
UiToggle& Switch(RectTransform& page, const char* name, UiIcon icon, std::string_view key, float y, bool on,
                 void (*set)(bool)) {
    return UiToggle::CreateRow(name, page, icon, key, on, Ui::At(Ui::Top, {0, y}, {Width, 0}), set);
}

// Picks the line below the player's name. A linked account is checked first and therefore counts
// as linked even while offline. Without one, the connection decides between the online and the
// guest text. The account can be null.
std::string_view AccountKey() {
    const AccountInfo* account = OnlineServices::Account();
    if (account && account->IsLinked()) return "settings.account_linked";
    return OnlineServices::IsOnline() ? "settings.account_online" : "settings.guest_account";
}

void ProfileRow(RectTransform& page) {
    // The texts end at 92 + 382 = 474. The account button reaches 194 + 160 = 354 units in from
    // the right edge, so it starts at 478. Wider buttons or longer offsets need a smaller
    // TextWidth.
    constexpr float Height = 80, TextStart = 92, TextWidth = Width - 450;
    RectTransform& row = Ui::CreateRect("Profile", page, Ui::At(Ui::Top, {0, 0}, {Width, Height}));
    Ui::CreateInset("Well", row, false, 26, {.Size = {Width, Height}});
    NorbleAvatar& avatar =
        NorbleAvatar::Create("Avatar", row, {}, {.Anchor = Ui::Left, .Position = {48, 0}, .Size = Vec2(64)}, false);
    avatar.SetPlayerLook();
    // Update the portrait when the player switches accounts in a popup above this one.
    PlayerLook::Changed.Add(&avatar, [&avatar] { avatar.SetPlayerLook(); });
    // Creates a line of text whose content comes from a function, and returns a Ref to its
    // binding, so that refresh below can have the function called again.
    const auto line = [&](const char* name, const UiText& text, float y, float height, auto build) {
        Label& label = Ui::CreateLabel(
            name, row, {}, text,
            {.Anchor = Ui::Left, .Pivot = Ui::Left, .Position = {TextStart, y}, .Size = {TextWidth, height}});
        return Ref(LocalizedText::Bind(label, LocalizedText::Builder(build)));
    };
    const Ref name = line("Name", {UiTheme::HeadingOnLight(), 31, Ui::LeftOnCapitals, 0.7f}, 13, 40,
                          [] { return GuestAccount::DisplayName(); });
    const Ref caption = line("Caption", {UiTheme::CaptionOnLight(), 19, Ui::LeftOnCapitals, 0.7f}, -19, 30,
                             [] { return Loc::Get(AccountKey()); });

    constexpr float Small = 48;
    UiButton& rename = Ui::CreateButton("Rename", row, {"settings.rename", UiArt::Purple, UiIcon::Edit},
                                        Ui::At(Ui::Right, {-14, 0}, {168, Small}));
    rename.Clicked = [] { NamePickerPopup::Open(); };
    UiButton& account = Ui::CreateButton("Account", row, {"settings.account", UiArt::Teal, UiIcon::Cloud},
                                         Ui::At(Ui::Right, {-194, 0}, {160, Small}));
    account.Clicked = [] { AccountPopup::Open(); };

    // Handles both events below, since the name depends on the account while the caption and the
    // cloud also depend on the connection. The Refs are captured by copy because the local
    // variables are gone by then.
    const auto refresh = [name, caption, account = Ref(account)] {
        name->Refresh();
        caption->Refresh();
        account->SetIcon(OnlineServices::IsOnline() ? UiIcon::Cloud : UiIcon::CloudOff);
    };
    GuestAccount::Changed.Add(&account, refresh);
    OnlineServices::Changed.Add(&account, refresh);
    // The account button was created with the plain cloud. This first run gives it the icon for
    // the actual state.
    refresh();
}

// Decorates a tab with the creatures from the loading screen.
void AddCast(RectTransform& page) {
    // Heights are measured from the page's middle here: 6 - 182 = -176 is 6 units above the bottom
    // edge.
    constexpr float Ground = 6 - PageSize.y / 2, Apart = 142;
    constexpr struct {
        MascotKind Kind;
        float Size;
    } Cast[] = {{MascotKind::Gold, 96},
                {MascotKind::Pink, 120},
                {MascotKind::Blue, 146},
                {MascotKind::Green, 120},
                {MascotKind::Orange, 96}};
    // Starts two steps left of the centre, so the five creatures stand at -284, -142, 0, 142 and
    // 284, with the largest in the middle. A different number of them needs a different start.
    float x = -2 * Apart;
    for (const auto& [kind, size] : Cast) {
        BootMascot& mascot = BootMascot::Create("Mascot", page, kind, size, {x, Ground});
        mascot.IdleHops = true;
        mascot.IdleHopStrength = 260;
        x += Apart;
    }
}

// Deletes nothing by itself. After the confirmation it passes the request on through
// SettingsPopup::WipeRequested, and does nothing if no handler is set at that moment.
void AskToDelete() {
    UiPopups::Confirm("privacy.delete_title", "privacy.delete_text", {}, "privacy.delete_confirm", [] {
        if (SettingsPopup::WipeRequested) SettingsPopup::WipeRequested();
    });
}

// Called again on each refresh of the caption, so the number of pending reports is the one at that
// time.
std::string PrivacyCaption() {
    return Loc::Format("privacy.caption", {Privacy::SupportId(), CrashReporter::PendingCount()});
}

void PrivacyButtons(RectTransform& page) {
    // Three columns with two gaps: (832 - 32) / 3 is about 266.7, so the columns start at 0, 282.7
    // and 565.3.
    constexpr float Gap = 16, Slot = (Width - 2 * Gap) / 3, Height = 48;
    const auto place = [](int column, float y) {
        return Ui::At(Ui::TopLeft, {(Slot + Gap) * static_cast<float>(column), y}, {Slot, Height});
    };
    Ui::CreateButton("Policy", page, {"privacy.policy", UiArt::Teal, UiIcon::Globe}, place(0, -254)).Clicked =
        &Privacy::OpenPrivacy;
    Ui::CreateButton("Terms", page, {"privacy.terms", UiArt::Teal, UiIcon::Info}, place(1, -254)).Clicked =
        &Privacy::OpenTerms;
    Ui::CreateButton("Delete", page, {"privacy.delete", UiArt::Red, UiIcon::Close}, place(2, -254)).Clicked =
        &AskToDelete;
    // Sits below the delete button in the third column: -254 - 48 - 10 = -312. The first two
    // columns stay empty in this row, because BuildPrivacy puts its caption there.
    Ui::CreateButton("Blocked", page, {"privacy.blocked", UiArt::Navy, UiIcon::Lock}, place(2, -312)).Clicked =
        &PlayerSafetyPopups::OpenBlockedList;
}
} // namespace

RectTransform& SettingsPages::BuildGeneral(RectTransform& body) {
    RectTransform& page = Page(body, "General");
    ProfileRow(page);
    SectionHeader(page, "settings.language", UiIcon::Globe, -90);
    // From -136 there are 228 units left on the page. Four rows of languages take 3 * 58 + 52 =
    // 226, so up to 12 languages fit in three columns.
    LanguagePicker::Build(page, -136, Width);
    return page;
}

RectTransform& SettingsPages::BuildAudio(RectTransform& body) {
    RectTransform& page = Page(body, "Audio");
    Switch(page, "Music", UiIcon::Music, "settings.music", 0, GameSettings::Music(), &GameSettings::SetMusic);
    Switch(page, "Sfx", UiIcon::Speaker, "settings.sfx", -94, GameSettings::SoundEffects(),
           &GameSettings::SetSoundEffects);
    Switch(page, "Haptics", UiIcon::Vibrate, "settings.haptics", -188, GameSettings::Haptics(),
           &GameSettings::SetHaptics);
    LocalizedText::Bind(Note(page, "Note", Ui::At(Ui::Top, {0, -288}, {Width, 40}), Ui::OnCapitals, false),
                        "settings.audio_note");
    return page;
}

RectTransform& SettingsPages::BuildGraphics(RectTransform& body) {
    RectTransform& page = Page(body, "Graphics");
    SectionHeader(page, "settings.quality", UiIcon::Bolt, 0);
    // The picker returns -48 - 64 = -112, which makes this -120. The note and the battery switch
    // are placed relative to it and move along if the row's height changes.
    const float below = QualityPicker::Build(page, -48, Width) - 8;
    Label& label = Note(page, "QualityNote", Ui::At(Ui::Top, {0, below}, {Width, 34}), Ui::OnCapitals, false);
    LocalizedText& note = LocalizedText::Bind(label, [] {
        // Indexed by the detected quality, so the order must match its enum and a further quality
        // needs an entry here. Wrapping the result in LocKey has the quality's name translated
        // within the sentence.
        constexpr std::array<const char*, 3> Tiers{"settings.quality.low", "settings.quality.medium",
                                                   "settings.quality.high"};
        return Loc::Format("settings.quality_note",
                           {LocKey{Tiers[static_cast<std::size_t>(Performance::Detected())]}, Performance::Describe()});
    });
    // The note describes the quality in effect, so it has to be rebuilt when that changes, for
    // example after a press on one of the buttons above.
    Performance::Changed.Add(&note, [&note] { note.Refresh(); });
    Switch(page, "Battery", UiIcon::Clock, "settings.battery", below - 58, Performance::BatterySaver(),
           &Performance::SetBatterySaver);
    return page;
}

RectTransform& SettingsPages::BuildPrivacy(RectTransform& body) {
    RectTransform& page = Page(body, "Privacy");
    UiToggle& analytics = Switch(page, "Analytics", UiIcon::Info, "privacy.analytics", 0, Privacy::AnalyticsConsent(),
                                 &Privacy::SetAnalyticsConsent);
    UiToggle& diagnostics = Switch(page, "Diagnostics", UiIcon::Alert, "privacy.diagnostics", -82,
                                   Privacy::DiagnosticsConsent(), &Privacy::SetDiagnosticsConsent);
    UiToggle& ads = Switch(page, "PersonalizedAds", UiIcon::Play, "privacy.personalized_ads", -164,
                           Privacy::PersonalizedAds(), &Privacy::SetPersonalizedAds);
    PrivacyButtons(page);
    // Ends at 6 + 542 = 548, just before the third column at 565.3, where the button for blocked
    // players is.
    Label& label = Note(page, "Caption", Ui::At(Ui::TopLeft, {6, -308}, {Width - 290, 56}), Ui::LeftOfCenter, true);
    LocalizedText& caption = LocalizedText::Bind(label, &PrivacyCaption);
    // Sets the switches to the stored values, so they are right even if a consent was changed
    // outside this page. The toggles are captured by reference while the caption is registered as
    // the listener, which relies on all of them belonging to the same page. Keep them together if
    // one is moved.
    Privacy::Changed.Add(&caption, [&analytics, &diagnostics, &ads, &caption] {
        analytics.SetValue(Privacy::AnalyticsConsent());
        diagnostics.SetValue(Privacy::DiagnosticsConsent());
        ads.SetValue(Privacy::PersonalizedAds());
        caption.Refresh();
    });
    return page;
}

RectTransform& SettingsPages::BuildAbout(RectTransform& body) {
    RectTransform& page = Page(body, "About");
    // A fixed text rather than a key, so the logo reads the same in every language.
    Ui::CreateLabel("Logo", page, "FIZZET",
                    {TextLook::Candy(UiTheme::PurpleDeep, UiTheme::CandyStroke, UiTheme::CandyDrop)
                         .WithGradient(Color::White, {1, 0.86f, 0.45f}),
                     70},
                    Ui::At(Ui::Top, {0, 4}, {Width, 90}))
        .Restyle([](TextStyle& style) { style.CharacterSpacing = 2; });
    Label& version =
        Ui::CreateLabel("Version", page, {}, {UiTheme::HeadingOnCard(), 26}, Ui::At(Ui::Top, {0, -92}, {Width, 36}));
    // The version is handed over as an argument, so translations can place it where their sentence
    // needs it.
    LocalizedText::Bind(version, "settings.version", {Device::Facts().Version});
    LocalizedText::Bind(Note(page, "Credits", Ui::At(Ui::Top, {0, -140}, {Width - 40, 96}), Ui::FromTop, true),
                        "settings.credits");
    AddCast(page);
    return page;
}
