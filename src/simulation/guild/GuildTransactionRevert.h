// Records the changes that a guild transaction made to the player's resources, so that they can be reverted.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/EventData.h"

namespace qorv {

class PlayerData;

enum class GuildTransactionPurchaseItem : int32_t { None, CreateGuild, ChangeGuildMaster, ChangeGuildBanner };
QORV_ENUM(GuildTransactionPurchaseItem)

class GuildTransactionRevertOp : public Object {
  QORV_TYPE(GuildTransactionRevertOp, Object)
 public:
  virtual void Execute(PlayerData* a_playerData) = 0;
};

class RestoreResourceAmountOp final : public GuildTransactionRevertOp {
  QORV_TYPE(RestoreResourceAmountOp, GuildTransactionRevertOp)
 public:
  RestoreResourceAmountOp(Enums::RTYPE a_resourceType, int32_t a_amount)
      : m_resourceType(a_resourceType), m_amount(a_amount) {}
  void Execute(PlayerData* a_playerData) override;

 private:
  Enums::RTYPE m_resourceType;
  int32_t m_amount;
};

class GuildTransactionRevertData final : public ServerShared::EventData {
  QORV_TYPE(GuildTransactionRevertData, ServerShared::EventData)
 public:
  GuildTransactionRevertData(Ref<PlayerData> a_playerData, std::function<void()> a_onRevert);
  ~GuildTransactionRevertData() override;

  void AddOp(Ref<GuildTransactionRevertOp> a_revertOp);
  void DoRevert();  // in reverse order

 private:
  Ref<PlayerData> m_playerData;
  std::vector<Ref<GuildTransactionRevertOp>> m_revertOps;
  std::function<void()> OnRevert;
};

}  // namespace qorv
