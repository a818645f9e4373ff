/*
 * Builds a row of tabs and animates the thumb and the pages. Relayout decides the font and each
 * tab's place and width, and CentreTab arranges icon, label and badge inside a tab. Select only
 * changes the state and the starting conditions; Layout, called from Update, then moves the
 * thumb's springs towards the chosen tab and lets ShowPages blend the two pages. Relayout has to
 * run before the first Select, because the thumb takes its place from the widths found there.
 */
#include "game/ui/UiTabs.h"

#include "engine/ui/CanvasGroup.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/Ui.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiKit.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float Inset = 4, PillGap = 8, GroupPad = 24, IconGap = 10; // gaps and margins of the tabs, in layout units
constexpr Color SelectedText = Color::White, IdleText{0.78f, 0.8f, 0.96f};

TextLook LabelLook() {
    TextLook look = TextLook::Stroked(UiFont::Display, UiTheme::LabelInk, 0.24f);
    look.Shadow = {0.03f, 0.03f, 0.12f, 0.9f};
    look.ShadowOffset = {0, -0.3f};
    look.ShadowDilate = 0.34f;
    return look;
}

struct TabHit final : Component, ClickHandler {
    TabHit(UiTabs& owner, int index) : Owner(owner), Index(index) {}
    Ref<UiTabs> Owner;
    int Index;
    void PointerClicked(const PointerEvent& event) override {
        if (Owner && event.IsPrimary()) Owner->OnTabClicked(Index);
    }
};

// Width of a tab's icon or badge with the gap after it, or 0 when the tab has none.
float IconRoom(float iconWidth) { return iconWidth > 0 ? iconWidth + IconGap : 0; }
float BadgeRoom(const Ref<UiBadge>& badge) { return badge && badge->Count() > 0 ? badge->Width() + 5 : 0; }
} // namespace

// Needs at least one entry, since Select(0) at the end must find a tab. The equal slots used here
// are provisional; Relayout replaces them with widths that follow the content.
UiTabs& UiTabs::Create(std::string name, RectTransform& parent, const std::vector<Entry>& entries,
                       const UiPlace& place) {
    const float high = static_cast<float>(RoundToInt(0.84f * place.Size.y));
    UiPlace thinner = place; // the row of tabs is thinner than the requested place, and vertically centred in it
    // Keeps the centre where it was for any pivot. With the pivot at the top and a height cut from
    // 64 to 54, the position moves by 0.5 * -10 = -5, which leaves 5 units free above and below.
    thinner.Position.y += (place.Pivot.y - 0.5f) * (high - place.Size.y);
    thinner.Size.y = high;
    RectTransform& root = Ui::CreateRect(std::move(name), parent, thinner);
    UiTabs& bar = root.Object().Add<UiTabs>();
    bar.height = high;
    bar.barWidth = place.Size.x - 2 * Inset;
    bar.baseFont = 0.44f * high;
    bar.lift = UiKit::FaceLift(KitShape::Pill, {place.Size.x, high});

    const float slot = bar.barWidth / static_cast<float>(entries.size());
    const Vec2 pill{slot - PillGap, high - 6};
    for (std::size_t index = 0; index < entries.size(); ++index) {
        RectTransform& rect =
            Ui::CreateRect("TabPill" + std::to_string(index), root, {.Anchor = {0, 0.5f}, .Size = pill});
        UiKit::AddStatic(rect, "Navy", pill, KitShape::Pill);
        bar.tabs.emplace_back().Pill = rect;
    }
    // Created between the pills and the tabs' contents, so that it lies over the former and under
    // the latter. This is why the entries are walked through twice.
    bar.thumb = Ui::CreateRect("Thumb", root, {.Anchor = {0, 0.5f}, .Size = {slot - PillGap, high}});
    UiKit::AddStatic(*bar.thumb, "Gold", {slot - PillGap, high}, KitShape::Pill);
    for (std::size_t index = 0; index < entries.size(); ++index) {
        Tab& tab = bar.tabs[index];
        tab.Root = Ui::CreateRect("Tab" + std::to_string(index), root, {.Anchor = {0, 0.5f}, .Size = {slot, high}});
        Ui::CatchPointers(*tab.Root, 2);
        tab.Root->Object().Add<TabHit>(bar, static_cast<int>(index));
        if (entries[index].Icon != UiIcon::None) {
            tab.Icon = Ui::CreateImage("Icon", *tab.Root, nullptr, Color::White, {});
            const Ui::IconInk ink = Ui::ShowIcon(*tab.Icon, entries[index].Icon, 0.48f * high);
            tab.IconWidth = ink.Width;
            tab.IconCenter = ink.Center;
            tab.Icon->SetKeepsAspect(true);
        }
        tab.Label = Ui::CreateLabel("Label", *tab.Root, {}, {LabelLook(), bar.baseFont}, {});
        LocalizedText& text = LocalizedText::Bind(*tab.Label, entries[index].LabelKey);
        // A new text has a new width, which can change the common font and so the place of every
        // tab.
        text.Changed.Add(&bar, [&bar](Label&) { bar.Relayout(); });
    }
    bar.Relayout();
    bar.Select(0, true);
    return bar;
}

// Width of icon, label and badge together at the given font. The label's present width is scaled
// in proportion, so Relayout can try fonts without restyling: 100 units at size 20 count as 80 at
// size 16.
float UiTabs::GroupWidth(const Tab& tab, float font) const {
    const float size = std::max(tab.Label->Style().Size, 1.0f);
    return IconRoom(tab.IconWidth) + BadgeRoom(tab.Badge) + tab.Label->PreferredSize().x * font / size + 6;
}

void UiTabs::Relayout() {
    if (tabs.empty()) return;
    constexpr float SmallestFont = 0.6f; // labels shrink at most to this fraction of the usual font size
    constexpr int MostSteps = 12;
    const auto natural = [this](const Tab& tab, float font) {
        return std::max(height, GroupWidth(tab, font) + GroupPad + PillGap);
    };
    const auto total = [&](float font) {
        float sum = 0;
        for (const Tab& tab : tabs) sum += natural(tab, font);
        return sum;
    };
    float font = baseFont, sum = total(font);
    // Goes down one unit at a time. A bar 54 high starts at 23.76 and reaches its limit of 14.26
    // at the tenth step; the step limit comes first only for bars higher than about 68.
    for (int step = 0; step < MostSteps && sum > barWidth && font > SmallestFont * baseFont; ++step) {
        font = std::max(SmallestFont * baseFont, font - 1);
        sum = total(font);
    }
    // At most one of the two corrections has an effect, and the widths then add up to barWidth.
    // For 600 units and four tabs, a sum of 500 gives each tab 25 more, while a sum of 750
    // multiplies each width by 0.8.
    const float squeeze = sum > barWidth ? barWidth / sum : 1;
    const float spare = std::max(0.0f, barWidth - sum) / static_cast<float>(tabs.size());
    float x = Inset;
    for (Tab& tab : tabs) {
        tab.W = squeeze * (spare + natural(tab, font));
        tab.X = x + tab.W / 2;
        x += tab.W;
        tab.Label->Restyle([font](TextStyle& style) { style.Size = style.MaxSize = font; });
        tab.Root->SetPosition({tab.X, 0});
        tab.Root->SetSizeDelta({tab.W, height});
        tab.Pill->SetPosition({tab.X, -1});
        tab.Pill->SetSizeDelta({tab.W - PillGap, height - 6});
        CentreTab(tab);
    }
    if (selected < 0) return;
    // New springs start at their goal, so after a change of text or badge the thumb jumps to the
    // tab's new place instead of sliding there.
    thumbX = UiSpring(Chosen().X);
    thumbWidth = UiSpring(Chosen().W - PillGap);
}

void UiTabs::CentreTab(Tab& tab) {
    // Layout compares this with the current count and calls Relayout when they differ, so it must
    // be stored on every pass.
    tab.BadgeShown = tab.Badge ? tab.Badge->Count() : -1;
    const float badge = BadgeRoom(tab.Badge), icon = IconRoom(tab.IconWidth);
    const float room = std::max(10.0f, tab.W - 16 - icon - badge);
    const float wanted = tab.Label->PreferredSize().x + 6, text = Clamp(wanted, 10, room);
    // All labels have shrunk alike by now; only those that still don't fit shrink further.
    tab.Label->Restyle([&](TextStyle& style) {
        style.AutoSize = wanted > room;
        style.MaxSize = style.Size;
        style.MinSize = 0.5f * style.Size;
    });
    // The group is centred on the tab. With a tab 150 wide, an icon of 30 plus its gap of 10, no
    // badge and a label that wants 100, the room is 94; the group starts at -67, the icon's centre
    // is at -52 and the label's at 20.
    const float left = -(badge + icon + text) / 2;
    // Subtracting IconCenter centres the visible part of the icon, which needn't be in the middle
    // of its picture.
    if (tab.Icon) tab.Icon->Rect().SetPosition(Vec2(left + tab.IconWidth / 2, lift) - tab.IconCenter);
    tab.Label->Rect().SetSizeDelta({text, height});
    tab.Label->Rect().SetPosition({left + icon + text / 2, lift});
    if (tab.Badge) tab.Badge->Object().Get<RectTransform>()->SetPosition({left + icon + text + badge / 2 + 2.5f, lift});
}

void UiTabs::Select(int index, bool instant) {
    index = std::clamp(index, 0, Count() - 1);
    // An instant call goes on even for the selected tab, which ends a slide that is still running.
    if (index == selected && !instant) return;
    previous = std::exchange(selected, index);
    if (instant) {
        thumbX = UiSpring(Chosen().X);
        thumbWidth = UiSpring(Chosen().W - PillGap);
        pageTime = 1;
    } else {
        thumbWidth.Velocity += 3 * Chosen().W; // the thumb stretches as it starts to move
        pageTime = 0;
    }
    for (int tab = 0; tab < Count(); ++tab)
        if (const auto& page = tabs[static_cast<std::size_t>(tab)].Page)
            page->Object().SetActive(tab == selected || (!instant && tab == previous));
    // Puts thumb and pages at their starting places at once, so the new page isn't seen where it
    // was last left. Changed comes after it, when the selection is complete.
    Layout(0);
    if (!instant) Changed(index);
}

void UiTabs::SetPage(int index, RectTransform& page) {
    Tab& tab = tabs[static_cast<std::size_t>(index)];
    tab.Page = page;
    // ShowPages uses the group of any tab that has a page, so the two are set together.
    tab.PageGroup = page.Object().GetOrAdd<CanvasGroup>();
    page.Object().SetActive(index == selected);
}

UiBadge& UiTabs::AddInlineBadge(int index) {
    Tab& tab = tabs[static_cast<std::size_t>(index)];
    tab.Badge = UiBadge::AttachInline(*tab.Root);
    // No count of 0 or more equals -1, so the next Layout makes room for the badge.
    tab.BadgeShown = -1;
    return *tab.Badge;
}

RectTransform& UiTabs::TabRoot(int index) const { return *tabs[static_cast<std::size_t>(index)].Root; }

void UiTabs::OnTabClicked(int index) {
    // Select would ignore this click as well, but the sound and the vibration must not play
    // either.
    if (index == selected) return;
    Haptics::Selection();
    Sfx::Play(SfxId::TabSwitch);
    Select(index);
}

void UiTabs::Update() { Layout(UiFx::FrameTime(0.1f)); }

void UiTabs::Layout(float dt) {
    if (selected < 0) return;
    if (std::ranges::any_of(tabs, [](const Tab& tab) { return tab.Badge && tab.Badge->Count() != tab.BadgeShown; }))
        Relayout();
    const Tab& chosen = Chosen();
    thumbX.Step(chosen.X, 260, 21, dt);
    thumbWidth.Step(chosen.W - PillGap, 300, 18, dt);
    // The thumb grows with its speed: 500 units per second add 20, and the limit is a quarter of
    // the tab's width.
    const float stretch = Clamp(std::abs(thumbX.Velocity) * 0.04f, 0, chosen.W / 4);
    thumb->SetPosition({thumbX.Value, 0});
    thumb->SetSizeDelta({std::max(thumbWidth.Value + stretch, height), height});
    for (const Tab& tab : tabs) // a label lights up as the thumb passes under it
        tab.Label->SetTint(Lerp(IdleText, SelectedText, 1 - std::abs(tab.X - thumbX.Value) / std::max(1.0f, tab.W)));
    ShowPages(dt);
}

void UiTabs::ShowPages(float dt) {
    constexpr float Seconds = 0.22f, Way = 60;
    pageTime = std::min(1.0f, pageTime + dt / Seconds);
    const float come = UiAnim::EaseOutCubic(pageTime);
    // A tab further right brings its page in from the right and pushes the old one out to the
    // left; otherwise the sides are swapped. Halfway in time come is 0.875, so the new page is 7.5
    // units from its place and the old one has moved 52.5.
    const float direction = previous >= 0 && previous < selected ? 1.0f : -1.0f;
    const auto show = [](const Tab& tab, float alpha, float x) {
        if (!tab.Page) return;
        tab.PageGroup->SetAlpha(alpha);
        tab.Page->SetPosition({x, tab.Page->Position().y});
    };
    show(Chosen(), come, (1 - come) * Way * direction);
    if (previous < 0 || previous == selected) return;
    const Tab& old = tabs[static_cast<std::size_t>(previous)];
    // The old page was switched off when its slide ended, or by an instant Select, and needs no
    // more work.
    if (!old.Page || !old.Page->Object().IsSwitchedOn()) return;
    show(old, 1 - come, -Way * direction * come);
    if (pageTime >= 1) old.Page->Object().SetActive(false);
}
