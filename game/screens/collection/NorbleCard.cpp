// Details of the creature selected in the collection, and the buttons to equip and merge it.

#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/player/PlayerLook.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/scene/sound/Haptics.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/reveals/MergeSequence.h"
#include "game/screens/shop/ShopPage.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>

namespace {
// Row positions further down are measured from the card's top left corner, with y negative
// downwards, so they depend on this size.
constexpr Vec2 CardSize{466, 584}, ChipSize{138, 34};
constexpr float AbilityDisc = 76;
constexpr struct {
    const char* Key;
    UiIcon Icon;
} Rewards[] = {{"norbles.reward.base", UiIcon::Norble},
               {"norbles.reward.variant", UiIcon::Palette},
               {"norbles.reward.glow", UiIcon::Sparkle},
               {"norbles.reward.aura", UiIcon::Aura},
               {"norbles.reward.eyes", UiIcon::Eye}};

// Returns the place of a widget in a row of the card. `position`: the middle of its left edge, from the card's top left
// corner.
UiPlace Row(Vec2 position, Vec2 size) {
    return {.Anchor = Ui::TopLeft, .Pivot = Ui::Left, .Position = position, .Size = size};
}
UiPlace Spot(Vec2 position, Vec2 size) { return {.Anchor = Ui::TopLeft, .Position = position, .Size = size}; }

// Swaps the sprite of a finished chip. The chip must have a child named "Art" with an Image on it.
// Half the height as radius gives round ends, 17 for a chip 34 high.
void Repaint(const RectTransform& chip, const UiArt::PillStyle& style) {
    chip.Object().Find("Art")->Get<Image>()->SetSprite(UiArt::Pill(chip.Size(), chip.Size().y / 2, style));
}

// Formats through the current culture, so the decimal sign follows the player's language.
std::string Number(float value, std::string_view format) { return Loc::Culture().Show(value, format); }
std::string SecondsText(float seconds) { return Loc::Format("unit.seconds", {Number(seconds, "0.#")}); }

struct Source {
    const EggDef* Egg = nullptr;
    float Chance = 0;
};
// Finds the egg from which the creature hatches most often.
Source BestEgg(const NorbleClassDef& def) {
    // The strict comparison from a start of 0 keeps the first of several equal eggs. If the
    // creature hatches from no egg, Egg stays null, and RefreshFoot hides the chance text.
    Source best;
    for (const EggDef& egg : NorbleClasses::Eggs())
        if (const float chance = NorbleClasses::HatchChance(egg, def); chance > best.Chance) best = {&egg, chance};
    return best;
}
} // namespace

// Creates the widgets once, mostly without text; RefreshCard fills them in for the selected
// creature. It must run first, because RefreshCard does nothing while `card` is null.
void NorblesPage::BuildCard(RectTransform& page) {
    card = Ui::CreateRect("Details", page, Ui::At(Ui::TopLeft, {434, 4}, CardSize));
    Ui::CreateInset("Well", *card, true, 34, {.Size = CardSize});
    AddHead();
    AddMedals();
    AddStats();
    AddAbility();
    AddFoot();
}

void NorblesPage::AddHead() {
    nameLabel =
        Ui::CreateLabel("Name", *card, {}, {UiTheme::CandyLook(UiTheme::PurpleDeep), 46, Ui::LeftOfCenter, 0.55f},
                        Row({24, -38}, {418, 56}));
    // Green is just a starting colour here and on the role chip; RefreshCard repaints both.
    const MenuUi::ChipParts rarity =
        MenuUi::Chip("Rarity", *card, {UiIcon::Star, {}, UiArt::Green, 16.5f}, Row({22, -86}, ChipSize));
    rarityChip = rarity.Root;
    rarityText = rarity.Text;
    const MenuUi::ChipParts role =
        MenuUi::Chip("Role", *card, {UiIcon::RoleControl, {}, UiArt::Green, 16.5f}, Row({166, -86}, ChipSize));
    roleChip = role.Root;
    roleText = role.Text;
    // The role's icon is kept as well, since it changes with the creature, while the star on the
    // rarity chip stays.
    roleIcon = *role.Icon;
    variantButton =
        Ui::CreateButton("Variant", *card, {{}, UiArt::Glass, UiIcon::Palette, 18},
                         {.Anchor = Ui::TopRight, .Pivot = Ui::Right, .Position = {-18, -86}, .Size = {136, 36}});
    variantButton->Clicked = [this] { ToggleVariant(); };
}

void NorblesPage::AddMedals() {
    for (std::size_t index = 0; index < medals.size(); ++index) {
        // Centres lie 81.2 apart, at 70.6, 151.8 and so on. Five medals take 406 units, which
        // leaves 30 on either side of the card.
        const float x = 30 + 81.2f * (static_cast<float>(index) + 0.5f);
        // The link sits midway between two medals. The gap there is 81.2 - 58 = 23.2, so a link
        // 25.2 wide reaches 1 unit under or over its neighbours and leaves no seam.
        if (index > 0)
            Ui::CreateImage("Link", *card, UiArt::SolidPill({25.2f, 6}, 3), Color::White.WithAlpha(0.25f),
                            Spot({x - 40.6f, -146}, {25.2f, 6}));
        Medal& medal = medals[index];
        medal.Root = Ui::CreateRect("Medal" + std::to_string(index + 1), *card, Spot({x, -146}, Vec2(58)));
        medal.Star = Ui::CreateImage("Star", *medal.Root, UiArt::Star(), Color::White, {.Size = Vec2(58)});
        Label& number = Ui::CreateLabel("Number", *medal.Root, {},
                                        {TextLook::Stroked(UiFont::Display, {0.5f, 0.22f, 0.02f}, 0.26f), 24},
                                        {.Position = {0, -3}, .Size = Vec2(58)});
        // Copies the index, because the function outlives this turn of the loop.
        LocalizedText::Bind(number, [index] { return Loc::Culture().Show(index + 1); });
        // Rewards is read by the medal's index, so it needs at least as many entries as there are
        // medals.
        medal.Icon = Ui::CreateIcon("Icon", *medal.Root, Rewards[index].Icon,
                                    {.Anchor = Ui::BottomRight, .Position = {-2, 4}, .Size = Vec2(19)});
        medal.Caption = Ui::CreateLocLabel("Caption", *card, Rewards[index].Key,
                                           {UiTheme::BodyOnDark(), 15, Ui::Centered, 0.6f}, Spot({x, -188}, {80, 22}));
    }
    bonusText = Ui::CreateLabel("Bonus", *card, {}, {UiTheme::BodyOnDark(), 17, Ui::Centered, 0.6f},
                                Row({24, -212}, {418, 24}));
}

void NorblesPage::AddStats() {
    // The order must match the row numbers that RefreshStats passes to SetStat: speed, mass, dash,
    // ability.
    const struct {
        const char* Key;
        const UiArt::PillStyle& Style;
    } rows[] = {{"stat.speed", UiArt::Teal},
                {"stat.mass", UiArt::Blue},
                {"stat.dash", UiArt::Red},
                {"stat.ability", UiArt::Purple}};
    for (std::size_t index = 0; index < stats.size(); ++index) {
        // Rows lie 34 apart, with their middles at -250, -284, -318 and -352.
        const float y = -250 - 34 * static_cast<float>(index);
        const UiText letters{UiTheme::PillLook(), 20, Ui::LeftOnCapitals, 0.6f};
        Ui::CreateLocLabel("Stat", *card, rows[index].Key, letters, Row({24, y}, {116, 30}));
        stats[index].Bar = UiProgressBar::Create("Bar", *card, rows[index].Style, true, Row({144, y}, {232, 24}));
        stats[index].Value = Ui::CreateLabel("Value", *card, {}, letters, Row({386, y}, {72, 30}));
    }
}

void NorblesPage::AddAbility() {
    constexpr Vec2 Box{434, 98};
    // Starts 16 from the left and is 434 wide, which leaves the same 16 on the right of the card.
    RectTransform& box = Ui::CreateRect("Ability", *card, Row({16, -425}, Box));
    Ui::CreateFillImage("Box", box, UiArt::SolidPill(Vec2(54), 26), Color::White.WithAlpha(0.08f))
        .SetSliced(true, UiKit::Density);
    abilityDisc =
        Ui::CreateDisc("Disc", box, UiArt::Green, {.Anchor = Ui::Left, .Position = {50, 0}, .Size = Vec2(AbilityDisc)});
    abilityIcon =
        Ui::CreateIcon("Icon", box, UiIcon::AbilityWave, {.Anchor = Ui::Left, .Position = {50, 2}, .Size = Vec2(40)});
    // Places widgets by the middle of their left edge. The disc ends at 50 + 38 = 88, so texts at
    // 98 keep a gap of 10.
    const auto right = [](Vec2 position, Vec2 size) {
        return UiPlace{.Anchor = Ui::Left, .Pivot = Ui::Left, .Position = position, .Size = size};
    };
    abilityName =
        Ui::CreateLabel("Name", box, {}, {UiTheme::CandyLook(UiTheme::PurpleDeep), 27, Ui::LeftOnCapitals, 0.6f},
                        right({98, 27}, {226, 34}));
    const MenuUi::ChipParts cooldown =
        MenuUi::Chip("Cooldown", box, {UiIcon::Clock, {}, UiArt::Dark, 17},
                     {.Anchor = Ui::Right, .Pivot = Ui::Right, .Position = {-12, 27}, .Size = {92, 30}});
    abilityCooldown = cooldown.Text;
    abilityDesc = Ui::CreateLabel("Text", box, {}, {UiTheme::BodyOnDark(), 17, Ui::LeftFromTop, 0.7f, true},
                                  right({98, -16}, {324, 52}));
}

// Several widgets here overlap on purpose: the chance text lies over the copies bar and its
// caption, and the three buttons and the "in use" chip share one spot. RefreshFoot decides which
// are visible.
void NorblesPage::AddFoot() {
    strongText =
        MenuUi::Chip("Strong", *card, {UiIcon::ArrowUp, {}, UiArt::Green, 17}, Row({16, -497}, {213, 34})).Text;
    weakText = MenuUi::Chip("Weak", *card, {UiIcon::ArrowDown, {}, UiArt::Red, 17}, Row({237, -497}, {213, 34})).Text;
    copiesCaption = Ui::CreateLabel("CopiesCaption", *card, {}, {UiTheme::BodyOnDark(), 17, Ui::LeftOnCapitals, 0.7f},
                                    Row({22, -534}, {205, 22}));
    copiesBar = UiProgressBar::Create("Copies", *card, UiArt::Gold, true, Row({18, -562}, {200, 30}));
    chanceText = Ui::CreateLabel("Chance", *card, {}, {UiTheme::BodyOnDark(), 17, Ui::LeftOfCenter, 0.6f, true},
                                 Row({22, -551}, {235, 50}));
    // The pivot on the right gives controls of different widths the same right edge.
    const auto control = [](Vec2 size) {
        return UiPlace{.Anchor = Ui::TopRight, .Pivot = Ui::Right, .Position = {-14, -551}, .Size = size};
    };
    mergeButton =
        Ui::CreateButton("MergeButton", *card, {"norbles.merge", UiArt::Gold, UiIcon::Merge, 21}, control({215, 48}));
    mergeButton->Clicked = [this] { OnMerge(); };
    equipButton = Ui::CreateButton("Use", *card, {"norbles.use", UiArt::Green, UiIcon::Check, 22}, control({189, 48}));
    equipButton->Clicked = [this] { OnEquip(); };
    equippedChip =
        MenuUi::Chip("InUse", *card, {UiIcon::Check, "norbles.in_use", UiArt::Green, 22}, control({205, 50})).Root;
    eggsButton =
        Ui::CreateButton("Eggs", *card, {"norbles.to_eggs", UiArt::Purple, UiIcon::Egg, 19}, control({177, 47}));
    eggsButton->Clicked = [this] { OpenEggs(); };
}

void NorblesPage::RefreshCard() {
    // Guards the whole refresh; the helpers called from here use `selected` without a check of
    // their own.
    if (!selected || !card) return;
    const NorbleClassDef& def = *selected;
    // Level 0 means the creature is not owned. The raw value goes to the medals so that none
    // lights up, while the stats use at least 1 and so preview the first level.
    const int raw = NorbleCollection::LevelOf(def.Id), level = std::max(raw, 1);
    const bool owned = raw > 0;
    LocalizedText::Bind(*nameLabel, def.NameKey());
    LocalizedText::Bind(*rarityText, SkinCatalog::RarityKey(def.Rarity));
    Repaint(*rarityChip, SkinCatalog::RarityStyle(def.Rarity));
    LocalizedText::Bind(*roleText, def.RoleKey());
    Repaint(*roleChip, NorbleRoles::Style(def.Role));
    // The icon takes 0.52 of the chip's height, about 17.7 units.
    Ui::ShowIcon(*roleIcon, NorbleRoles::Icon(def.Role), 0.52f * ChipSize.y);

    // The variant needs both an owned creature and a level that unlocks it.
    variantButton->SetVisible(owned && NorbleClasses::HasVariant(level));
    variantButton->SetLabelKey(def.VariantNameKey());
    variantButton->SetStyle(NorbleCollection::WearsVariant(def.Id) ? UiArt::Orange : UiArt::Glass, 18);

    RefreshMedals(owned, raw);
    RefreshStats(level);
    RefreshFoot(owned);
}

void NorblesPage::RefreshMedals(bool owned, int raw) {
    constexpr Color DimStar{0.55f, 0.5f, 0.75f, 0.55f};
    for (std::size_t index = 0; index < medals.size(); ++index) {
        const int level = static_cast<int>(index) + 1;
        // At level 3 the first three medals are lit and the third is also enlarged. At level 0 all
        // stay dim and small.
        const bool reached = level <= raw;
        Medal& medal = medals[index];
        medal.Star->SetTint(reached ? Color::White : DimStar);
        medal.Icon->SetTint(Color::White.WithAlpha(reached ? 1 : 0.45f));
        medal.Caption->SetTint(Color::White.WithAlpha(reached ? 1 : 0.55f));
        medal.Root->SetScale(level == raw ? 1.12f : 0.92f);
    }
    const NorbleCollectionConfig& config = NorbleClasses::Config();
    // For a creature not yet owned this shows the highest bonus it can reach, with a different
    // text.
    const float bonus = owned ? config.BonusAt(raw) : config.MaxBonus;
    LocalizedText::Bind(*bonusText, [owned, bonus] {
        return Loc::Format(owned ? "norbles.bonus" : "norbles.bonus_max", {FormatPercent(bonus)});
    });
    bonusText->SetTint(Color::White.WithAlpha(bonus > 0 ? 0.95f : 0.7f));
}

void NorblesPage::RefreshStats(int level) {
    const NorbleClassDef& def = *selected;
    const NorbleStats values = NorbleClasses::StatsFor(def, level);
    // The bar gets a rating and the label the actual value. The functions copy single numbers
    // because `values` ends with this method.
    SetStat(0, NorbleClasses::SpeedRating(values.MaxSpeed), [speed = values.MaxSpeed] { return Number(speed, "0.0"); });
    SetStat(1, NorbleClasses::MassRating(values.Mass), [mass = values.Mass] { return Number(mass, "0.00"); });
    SetStat(2, NorbleClasses::DashRating(values.DashSpeed), [dash = values.DashSpeed] { return Number(dash, "0.0"); });
    // Used for both the ability row and the cooldown chip, so the two show the same text.
    const auto cooldown = [seconds = values.AbilityCooldown] { return SecondsText(seconds); };
    SetStat(3, NorbleClasses::AbilityRating(values.AbilityCooldown), cooldown);

    abilityDisc->SetSprite(UiArt::Circle(AbilityDisc, NorbleRoles::Style(def.Role)));
    Ui::ShowIcon(*abilityIcon, UiIcons::Of(def.Ability), 40);
    LocalizedText::Bind(*abilityName, def.AbilityNameKey());
    LocalizedText::Bind(*abilityDesc, def.AbilityDescKey());
    LocalizedText::Bind(*abilityCooldown, cooldown);
    // Passes the role as a key rather than as finished text, so its name is looked up together
    // with the sentence.
    LocalizedText::Bind(*strongText, "norbles.strong", {LocKey{NorbleRoles::Key(def.Beats())}});
    LocalizedText::Bind(*weakText, "norbles.weak", {LocKey{NorbleRoles::Key(def.LosesTo())}});
}

void NorblesPage::SetStat(std::size_t row, float rating, std::function<std::string()> value) {
    constexpr float Sliver = 0.06f; // fraction of the bar that is filled even for the lowest rating
    // A rating of 0.02 is drawn as 0.06, while 0.5 stays as it is. The number beside the bar is
    // not affected.
    stats[row].Bar->SetValue(std::max(rating, Sliver));
    LocalizedText::Bind(*stats[row].Value, std::move(value));
}

// Exactly one of the four controls on the right shows. Not owned gives the eggs button; owned
// gives merge if a merge is possible, otherwise the "in use" chip or the equip button. Merging
// goes first, so a worn creature that can merge shows the merge button instead of the chip.
void NorblesPage::RefreshFoot(bool owned) {
    const NorbleClassDef& def = *selected;
    const bool mergeable = NorbleCollection::CanMerge(def.Id), equipped = owned && PlayerLook::StyleId() == def.Id;
    copiesBar->Object().SetActive(owned);
    copiesCaption->Object().SetActive(owned);
    mergeButton->SetVisible(owned && mergeable);
    equipButton->SetVisible(owned && !mergeable && !equipped);
    equippedChip->Object().SetActive(equipped && !mergeable);
    eggsButton->SetVisible(!owned);

    // An owned creature gets an empty source, which hides the chance text so that it does not
    // cover the copies bar.
    const Source source = owned ? Source{} : BestEgg(def);
    chanceText->Object().SetActive(source.Egg != nullptr);
    if (source.Egg)
        LocalizedText::Bind(*chanceText, [source] {
            return Loc::Format("norbles.chance", {LocKey{source.Egg->NameKey}, FormatPercent(source.Chance)});
        });
    // The rest fills the copies bar and its caption, which are hidden for creatures not owned.
    if (!owned) return;

    int have = 0, need = 0, from = 0;
    NorbleCollection::MergeProgress(def.Id, have, need, from);
    // The level alone is not enough: a creature at the highest level may still have lower copies
    // to merge, and then the bar shows their progress.
    const bool maxed = !mergeable && NorbleCollection::LevelOf(def.Id) >= NorbleClasses::MaxLevel();
    // At least 1 as divisor avoids dividing by zero, and the clamp handles spare copies: 7 of 5
    // fills the bar, while its label still says 7/5.
    copiesBar->SetValue(maxed ? 1 : Clamp01(static_cast<float>(have) / static_cast<float>(std::max(need, 1))));
    LocalizedText::Bind(*copiesBar->Label(), [=] {
        return maxed ? Loc::Get("norbles.max") : std::to_string(have) + "/" + std::to_string(need);
    });
    if (maxed)
        LocalizedText::Bind(*copiesCaption, "norbles.max_level");
    else
        LocalizedText::Bind(*copiesCaption, "norbles.copies", {from, from + 1});
}

void NorblesPage::OnEquip() {
    // A refused change ends here, before the message, the celebration and the vibration.
    if (!selected || !NorbleCollection::Equip(selected->Id)) return;
    UiToasts::ShowKey("norbles.equipped_toast", ToastKind::Success, {LocKey{selected->NameKey()}});
    if (LobbyStage* lobby = Menu().Lobby()) lobby->Celebrate(1.2f);
    Haptics::Impact(false);
}

void NorblesPage::OnMerge() {
    if (!selected) return;
    // The result arrives later, when the page may be gone or closing, so the callback holds a Ref
    // and checks both. It also keeps the creature that was merged, as `selected` may have changed
    // in the meantime.
    MergeSequence::Play(*selected, [page = Ref(*this), def = selected](const MergeResult&) {
        if (!page || page->IsClosing()) return;
        page->Select(def, false);
        if (LobbyStage* lobby = page->Menu().Lobby()) lobby->Celebrate(1.5f);
    });
}

void NorblesPage::ToggleVariant() {
    if (!selected) return;
    // Read before the change, so below it tells the old state: a variant that was worn has now
    // been taken off.
    const bool worn = NorbleCollection::WearsVariant(selected->Id);
    if (!NorbleCollection::SetVariant(selected->Id, !worn)) return;
    // Shows the new look first; a refused change has already returned.
    PreviewSelected();
    UiToasts::ShowKey(worn ? "norbles.variant_off" : "norbles.variant_on", ToastKind::Info,
                      {LocKey{selected->VariantNameKey()}});
}

void NorblesPage::OpenEggs() { ShopPage::Open(Menu(), ShopPage::EggsTab); }
