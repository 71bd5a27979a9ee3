// An EventParticipant that also contains the game, so that requirements can check the state of the player.
#pragma once

#include "simulation/economy/rules/EventParticipant.h"

namespace qorv {

class GameInstance;

class GameEventParticipant : public ServerShared::EventParticipant {
  QORV_TYPE(GameEventParticipant, ServerShared::EventParticipant)
 public:
  GameEventParticipant() = default;
  explicit GameEventParticipant(GameInstance* a_game) : Game(a_game) {}
  Ref<EventParticipant> Clone() const override;

  GameInstance* Game = nullptr;
};

}  // namespace qorv
