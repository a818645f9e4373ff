#pragma once

#include "game/player/norbles/NorbleCollection.h"

#include <optional>
#include <string>

struct CosmeticDef;
class RecordFields;
enum class UiIcon;

enum class RewardKind { None, Damla, Kristal, Egg, Cosmetic, Xp, SeasonPoints };

// A reward: currency, an egg, a cosmetic item, experience or season points.
struct RewardDef {
    RewardKind Kind = RewardKind::None;
    int Amount = 0;
    std::string Id; // id of the egg or cosmetic item

    struct Granted;

    static RewardDef Damla(int amount) { return {RewardKind::Damla, amount, {}}; }
    static RewardDef Kristal(int amount) { return {RewardKind::Kristal, amount, {}}; }
    static RewardDef Xp(int amount) { return {RewardKind::Xp, amount, {}}; }
    static RewardDef Points(int amount) { return {RewardKind::SeasonPoints, amount, {}}; }
    static RewardDef Egg(std::string id) { return {RewardKind::Egg, 1, std::move(id)}; }
    static RewardDef Cosmetic(std::string id) { return {RewardKind::Cosmetic, 1, std::move(id)}; }

    bool IsEmpty() const;
    const ::CosmeticDef* CosmeticDef() const;
    const ::EggDef* EggDef() const;
    bool CosmeticOwned() const;
    int CosmeticFallbackDamla() const;
    UiIcon Icon() const;
    std::string ShortText() const;
    Granted Grant() const;
    void Describe(RecordFields& field);
    bool operator==(const RewardDef&) const = default;
};

struct RewardDef::Granted {
    RewardDef Reward;
    int Damla = 0, Kristal = 0, Xp = 0, Points = 0;
    const ::CosmeticDef* Cosmetic = nullptr;
    std::optional<HatchResult> Hatch;
    bool Converted = false; // true if the player owned the cosmetic item already and got Damla instead
};
