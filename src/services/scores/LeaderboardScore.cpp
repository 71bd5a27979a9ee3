/*
 * Chooses the name to show for a player's result and turns a loaded image into a sprite for
 * whoever asked for it.
 */
#include "services/scores/LeaderboardScore.h"

#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "services/friends/PlayerHandle.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(LeaderboardScore) {}
QORV_DESCRIBE(PlayerLeaderboardScore) {}
QORV_DESCRIBE(ParLeaderboardScore) {}

std::string PlayerLeaderboardScore::GetName() const {
  const PlayerHandle* handle = m_user ? m_user->playerHandle() : nullptr;
  if (handle && !handle->userName().empty()) return handle->userName();
  // A missing user gives an empty name, which ends as "Unknown", as does an account without a
  // name.
  const std::string name = m_user ? m_user->userName() : "";
  return name.empty() ? "Unknown" : name;
}

void PlayerLeaderboardScore::OnImageLoaded(const Ref<Texture>& a_image,
                                           const std::function<void(Ref<Sprite>)>& a_callback) {
  // No sprite is created unless there is a callback to take it.
  if (a_callback) a_callback(SpriteHelpers::CreateSprite(a_image));
}

}  // namespace qorv
