// The player to attack, as selected by the matchmaker, and the matchmaker's response.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class MMDebug;
class MatchMakingData;
class TownData;

class PvPTarget : public Object {
  QORV_TYPE(PvPTarget, Object)
 public:
  PvPTarget() = default;
  explicit PvPTarget(std::string a_handleID) : m_player(true), m_id(std::move(a_handleID)) {}

  bool m_player = false;  // true for real players
  bool m_isChallenge = false;
  std::string m_id;  // handle id
  int32_t m_elo = 0;
  int32_t m_pvpBand = 0;
  Ref<MMDebug> m_debug;
  std::function<void()> OnTownLoaded;
};

class PvPTargetData : public Object {
  QORV_TYPE(PvPTargetData, Object)
 public:
  // Returns true if the town has everything that is needed to show it.
  bool IsWhole() const;

  Ref<TownData> m_pvpTown;
  Ref<PvPTarget> m_targetInfo;
  Ref<MatchMakingData> m_matchData;
};

}  // namespace qorv
