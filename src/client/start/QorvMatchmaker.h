// Finds the town that the player attacks, shows it in place of his own, and leads him into scouting. What goes wrong
// leads back to the map, behind a box that says so. A battle that the server does not know yet is told first.
#pragma once

#include "engine/routines/Routine.h"
#include "net/QVServiceClient.h"

namespace qorv {

class MMDebug;
class PvPTarget;
class PvPTargetData;

class QorvMatchmaker {
 public:
  static inline bool LoadingPVPTown = false;  // a search runs; the buttons for another one do nothing meanwhile
  static inline bool ForceSeedTown = false;   // said at the console: a town of the game in place of a player's

  static void GetPvPTargetTown();
  static void StartPvPWithSpecificTarget(Ref<PvPTarget> a_target);
  static void OnGetPvPTargetResponse(const QVServiceClient::ServiceResponse* a_response);
  static void GetPvPTargetTownFail();
  static Routine TransitionToPvPTownCR(Ref<PvPTargetData> a_townData);
  static MMDebug* GetDebugInfo();  // how the current one was found; may be none

 private:
  static void RequestPvpTown();
  static void Ask(const char* a_url, QVServiceClient::Form a_form);

  static Ref<PvPTarget> m_pvpTarget;
};

}  // namespace qorv
