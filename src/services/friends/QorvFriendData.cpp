#include "services/friends/QorvFriendData.h"

#include "foundation/text/Fill.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "services/friends/PlayerHandle.h"

namespace qorv {

QORV_DESCRIBE(QorvFriendData) {}

QorvFriendData::QorvFriendData(InterfaceRef<IAuthUser> a_user) : m_user(std::move(a_user)) {}

static const PlayerHandle* HandleOf(const IAuthUser* a_user) {
  const PlayerHandle* handle = a_user ? a_user->playerHandle() : nullptr;
  return handle && handle->isValidHandle() ? handle : nullptr;
}
std::string QorvFriendData::HandleID() const {
  const PlayerHandle* handle = HandleOf(User());
  return handle ? handle->id() : "";
}
std::string QorvFriendData::HandleName() const {
  const PlayerHandle* handle = HandleOf(User());
  return handle ? handle->userName() : "";
}

bool QorvFriendData::UpdateNeeded() const {
  return !m_friendData || Clock::Game() - m_lastUpdateTime >= UPDATE_TIME;
}
void QorvFriendData::SetFriendData(Ref<PlayerSummaryData> a_summary) {
  m_friendData = std::move(a_summary);
  m_lastUpdateTime = Clock::Game();
  OnFriendLoaded.Raise();
}
Enums::SURVIVALREWARDBAND QorvFriendData::RewardBand() const {
  return m_friendData ? m_friendData->RewardBand : Enums::SURVIVALREWARDBAND::NONE;
}

std::string QorvFriendData::ToString() const {
  const Object* user = m_user.Holder().Get();
  return Fill("QorvFriendData - User[{0}] HandleName[{1}] HandleID[{2}] FriendData[{3}]", user ? user->ToText() : "",
              HandleName(), HandleID(), m_friendData ? m_friendData->ToText() : "");
}

}  // namespace qorv
