// What lists of players show of one of them. The friend manager has one for each player and fills it anew from time to
// time.
#pragma once

#include "foundation/events/Event.h"
#include "net/PlayerSummaryData.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

class QorvFriendData final : public Object {
  QORV_TYPE(QorvFriendData, Object)
 public:
  static constexpr double UPDATE_TIME = 300;  // seconds until a summary is out of date

  explicit QorvFriendData(InterfaceRef<IAuthUser> a_user);

  IAuthUser* User() const { return m_user.Get(); }
  void SetUser(InterfaceRef<IAuthUser> a_user) { m_user = std::move(a_user); }  // each sign-in knows players anew
  std::string HandleID() const;                                                 // empty for somebody without a name
  std::string HandleName() const;

  PlayerSummaryData* SummaryData() const { return m_friendData.Get(); }  // may be none
  bool HasFriendData() const { return m_friendData != nullptr; }
  bool UpdateNeeded() const;
  void SetFriendData(Ref<PlayerSummaryData> a_summary);
  Event<> OnFriendLoaded;  // each time

  // Without a summary: 0, NONE.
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
