// The live events of the content in a player's record, as the server would put them there: for tests and pictures of
// their screens.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class PlayerData;
class QorvEventInstance;

struct ScreenEvents {
  // It began yesterday and ends in so many hours, or has ended; for a day more its rewards can be collected.
  static Ref<QorvEventInstance> Start(PlayerData& a_player, int32_t a_templateID, float a_hours = 48);
  // All that the content has. Their bars are filled to the middle, and only the first reward was collected. Of their
  // markets the first item is sold out, and some can be paid.
  static void StartAll(PlayerData& a_player, float a_hours = 48);
  // Of every bar of the player's events: so much of its last breakpoint, from 0 to 1.
  static void FillBars(PlayerData& a_player, float a_share);
  // Its leaderboard, with so many names; the player has this place, or none with 0. The last name is never shown.
  static void Rank(QorvEventInstance& a_event, int32_t a_names, int32_t a_place);
};

}  // namespace qorv
