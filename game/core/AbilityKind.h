#pragma once

// The special move of a creature class.
enum class AbilityKind { BounceWave, BlackHole, IronBody, PearlShield, Meteor, GoldRush, WaterJet, InkPool };
