/*
 * Finds the offline lobby by a dynamic cast of the active lobby service and passes each call on to
 * it, if there is one.
 */
#include "game/offline/world/MockWorld.h"

#include "game/backend/Backend.h"
#include "game/offline/MockLobby.h"

namespace {
MockLobby* Rooms() { return dynamic_cast<MockLobby*>(&Backend::Lobbies()); }
} // namespace

bool MockWorld::QueueInvite() {
    MockLobby* rooms = Rooms();
    if (rooms) rooms->QueueInvite();
    return rooms;
}

bool MockWorld::PretendHostStarts() {
    MockLobby* rooms = Rooms();
    return rooms && rooms->PretendHostStarts();
}
