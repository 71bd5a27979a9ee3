#include "simulation/guild/GuildTransactionRevert.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"

namespace qorv {

QORV_DESCRIBE_ENUM(GuildTransactionPurchaseItem) {
  QORV_MEMBERS(GuildTransactionPurchaseItem, None, CreateGuild, ChangeGuildMaster, ChangeGuildBanner);
}
QORV_DESCRIBE(GuildTransactionRevertOp) {}
QORV_DESCRIBE(RestoreResourceAmountOp) {}
QORV_DESCRIBE(GuildTransactionRevertData) {}

void RestoreResourceAmountOp::Execute(PlayerData* a_playerData) {
  if (a_playerData && a_playerData->Info) a_playerData->Info->Resources->Set(m_resourceType, m_amount);
}

GuildTransactionRevertData::GuildTransactionRevertData(Ref<PlayerData> a_playerData, std::function<void()> a_onRevert)
    : m_playerData(std::move(a_playerData)), OnRevert(std::move(a_onRevert)) {}
GuildTransactionRevertData::~GuildTransactionRevertData() = default;

void GuildTransactionRevertData::AddOp(Ref<GuildTransactionRevertOp> a_revertOp) {
  m_revertOps.push_back(std::move(a_revertOp));
}

void GuildTransactionRevertData::DoRevert() {
  while (!m_revertOps.empty()) {
    const Ref<GuildTransactionRevertOp> last = m_revertOps.back();
    m_revertOps.pop_back();
    last->Execute(m_playerData.Get());
  }
  if (OnRevert) OnRevert();
}

}  // namespace qorv
