// Finds a town for the player to attack, loads it and starts the scouting phase. If that fails, returns to the map and
// shows a message. If the result of an earlier battle has not been uploaded yet, uploads it first.
#pragma once

#include "engine/routines/Routine.h"
#include "net/QVServiceClient.h"

namespace qorv {

class MMDebug;
class PvPTarget;
class PvPTargetData;

class QorvMatchmaker {
 public:
  // True during a search; the buttons that start a search are ignored meanwhile.
  static inline bool LoadingPVPTown = false;
  // Set by a console command: search for a town created by the game instead of a player's town.
  static inline bool ForceSeedTown = false;

  static void GetPvPTargetTown();
  static void StartPvPWithSpecificTarget(Ref<PvPTarget> a_target);
  static void OnGetPvPTargetResponse(const QVServiceClient::ServiceResponse* a_response);
  static void GetPvPTargetTownFail();
  static Routine TransitionToPvPTownCR(Ref<PvPTargetData> a_townData);
  static MMDebug* GetDebugInfo();  // information about how the current target was found; may be null

 private:
  static void RequestPvpTown();
  static void SendRequest(const char* a_url, QVServiceClient::Form a_form);

  static Ref<PvPTarget> m_pvpTarget;
};

}  // namespace qorv
