// Adds live events of the content to a player's record in the same form as the server, for tests and pictures of their
// screens.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class PlayerData;
class QorvEventInstance;

struct ScreenEvents {
  // The event began yesterday and ends in `a_hours`, or has already ended if this is negative. Its rewards can be
  // collected for another day.
  static Ref<QorvEventInstance> Start(PlayerData& a_player, int32_t a_templateID, float a_hours = 48);
  // Starts all events of the content. Their bars are half full with only the first reward collected. In each market,
  // the first item is sold out and some others are affordable.
  static void StartAll(PlayerData& a_player, float a_hours = 48);
  // Fills all bars of the player's events up to this share of the last breakpoint, from 0 to 1.
  static void FillBars(PlayerData& a_player, float a_share);
  // Gives the event a leaderboard with `a_names` entries and the player at `a_place`; 0: the player has no rank. The
  // last entry is never shown.
  static void FillLeaderboard(QorvEventInstance& a_event, int32_t a_names, int32_t a_place);
};

}  // namespace qorv
