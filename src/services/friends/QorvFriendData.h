// The data of one player that lists of players show, such as the level of the town. QorvFriendManager has one object
// for each player and updates it when it is outdated.
#pragma once

#include "foundation/events/Event.h"
#include "net/PlayerSummaryData.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

class QorvFriendData final : public Object {
  QORV_TYPE(QorvFriendData, Object)
 public:
  static constexpr double UPDATE_TIME = 300;  // seconds until a summary is outdated

  explicit QorvFriendData(InterfaceRef<IAuthUser> a_user);

  IAuthUser* User() const { return m_user.Get(); }
  // Each login creates new IAuthUser objects.
  void SetUser(InterfaceRef<IAuthUser> a_user) { m_user = std::move(a_user); }
  std::string HandleID() const;  // empty if the user has no name
  std::string HandleName() const;

  PlayerSummaryData* SummaryData() const { return m_friendData.Get(); }  // may be null
  bool HasFriendData() const { return m_friendData != nullptr; }
  bool UpdateNeeded() const;
  void SetFriendData(Ref<PlayerSummaryData> a_summary);
  Event<> OnFriendLoaded;  // raised on each update

  // Return 0 or NONE without a summary.
  int32_t PvPRank() const { return m_friendData ? m_friendData->PvPRank : 0; }
  int32_t ELO() const { return m_friendData ? m_friendData->ELO : 0; }
  int32_t TownLevel() const { return m_friendData ? m_friendData->TownLevel : 0; }
  Enums::SURVIVALREWARDBAND RewardBand() const;

  std::string ToString() const override;

 private:
  InterfaceRef<IAuthUser> m_user;
  Ref<PlayerSummaryData> m_friendData;
  double m_lastUpdateTime = 0;
};

}  // namespace qorv
