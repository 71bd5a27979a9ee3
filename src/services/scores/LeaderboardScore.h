// Results at a point of interest that are shown side by side: that of a player, and the one to beat (par).
#pragma once

#include <functional>
#include <string>

#include "foundation/time/DateTime.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

class Sprite;

class LeaderboardScore : public Object {
  QORV_TYPE(LeaderboardScore, Object)
 public:
  virtual std::string GetName() const = 0;

  float m_damage = 0;
  float m_time = 0;
  int32_t m_stars = 0;
  int32_t m_rank = 0;
};

class PlayerLeaderboardScore final : public LeaderboardScore {
  QORV_TYPE(PlayerLeaderboardScore, LeaderboardScore)
 public:
  // The name of the player's handle, or of his account if the handle has none.
  std::string GetName() const override;
  static void OnImageLoaded(const Ref<Texture>& a_image, const std::function<void(Ref<Sprite>)>& a_callback);

  DateTime m_lastVisit;
  InterfaceRef<IAuthUser> m_user;  // may be null
};

class ParLeaderboardScore final : public LeaderboardScore {
  QORV_TYPE(ParLeaderboardScore, LeaderboardScore)
 public:
  std::string GetName() const override { return Name; }

  std::string Name;
  int32_t m_spriteTID = 0;
};

}  // namespace qorv
