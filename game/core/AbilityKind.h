#pragma once

// The special ability of a creature class.
enum class AbilityKind { BounceWave, BlackHole, IronBody, PearlShield, Meteor, GoldRush, WaterJet, InkPool };
