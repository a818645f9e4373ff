#pragma once

// Names of the messages between host and clients.
namespace NetProtocol {
inline constexpr const char *Setup = "qz_setup", *Ready = "qz_ready", *Input = "qz_input", *Act = "qz_act",
                            *Snapshot = "qz_snap", *Round = "qz_round", *Event = "qz_event", *Leave = "qz_leave",
                            *End = "qz_end", *Lobby = "qz_lobby", *RttProbe = "qz_rtt";
} // namespace NetProtocol
