// One defence tower that the player owns: its level and the tokens collected for the next one.
#pragma once

#include <cstdint>

#include "foundation/events/Event.h"

namespace qorv {

class LogSubSystem;
class PurchaseInfo;
class QSJsonReader;
class TownInstance;

class DefenseTowerUnitData : public Object {
  QORV_TYPE(DefenseTowerUnitData, Object)
 public:
  enum class TowerFlags : int32_t { None = 0, New = 1 };
  static LogSubSystem& SubSys;

  DefenseTowerUnitData() = default;
  explicit DefenseTowerUnitData(int32_t a_towerDataTemplateID) : TowerDataTemplateID(a_towerDataTemplateID) {}
  explicit DefenseTowerUnitData(QSJsonReader& a_reader);  // the level is 0 if it is missing

  bool IsNew() const { return (int32_t(m_flags) & int32_t(TowerFlags::New)) != 0; }
  void SetIsNew(bool a_isNew);
  void SetLegacyTowerDataTemplateID(int32_t a_value) { TowerDataTemplateID = a_value; }
  void SetLegacyLevel(int32_t a_value) { Level = a_value; }
  void SetLegacyUpgradeTokens(int32_t a_value) { UpgradeTokens = a_value; }
  void SetLegacyNewFlag(bool a_value) { SetIsNew(a_value); }

  // The ledger is only updated if a_updateLedger is true and a_info is not null.
  void ModifyTokenAmount(int32_t a_amount, PurchaseInfo* a_info, bool a_updateLedger);
  // Raises TokenChangedEvent even without a change.
  void SetTokenAmount(int32_t a_amount, PurchaseInfo* a_info, bool a_updateLedger);
  void ForceLedgerCurrentTokenState(PurchaseInfo* a_info) { LedgerResourceTokenTransaction(UpgradeTokens, a_info); }
  void LedgerResourceTokenTransaction(int32_t a_delta, PurchaseInfo* a_info);

  int32_t GetRewardTokensToLevelUp(const TownInstance& a_town) const;
  int32_t GetTokensLeftAfterNextLevelUp(const TownInstance& a_town) const;  // negative if tokens are missing
  int32_t GetCurrencyCostToLevelUp(const TownInstance& a_town) const;
  int32_t GetExperienceEarnedOnLevelUp(const TownInstance& a_town) const;
  std::string ToString() const override;

  int32_t TowerDataTemplateID = 0;
  int32_t Level = 1;
  int32_t UpgradeTokens = 0;
  TowerFlags m_flags = TowerFlags::None;
  Event<int32_t> TokenChangedEvent;
};
QORV_ENUM(DefenseTowerUnitData::TowerFlags)

}  // namespace qorv
