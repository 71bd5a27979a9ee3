// The player who is attacked, as the matchmaker tells it, and its reply.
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

  bool m_player = false;  // a real one
  bool m_isChallenge = false;
  std::string m_id;  // the handle id
  int32_t m_elo = 0;
  int32_t m_pvpBand = 0;
  Ref<MMDebug> m_debug;
  std::function<void()> OnTownLoaded;
};

class PvPTargetData : public Object {
  QORV_TYPE(PvPTargetData, Object)
 public:
  // Nobody can be led into a town that misses its ground or its level.
  bool IsWhole() const;

  Ref<TownData> m_pvpTown;
  Ref<PvPTarget> m_targetInfo;
  Ref<MatchMakingData> m_matchData;
};

}  // namespace qorv
