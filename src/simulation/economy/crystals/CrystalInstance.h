// One crystal that the player owns: what it is, its level and who wears it.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"
#include "net/QVServiceClient.h"

namespace qorv {

class CitizenData;
class CostTableAddress;
class CrystalAttributeData;
class CrystalInventory;
class CrystalPropertyModifier;
class CrystalSlotData;
class CrystalUpgradeResponse;
class LocalizationText;
class LogSubSystem;
class PayThroughTemplate;
class QSJsonReader;

class CrystalInstance : public Object {
  QORV_TYPE(CrystalInstance, Object)
 public:
  static constexpr int32_t c_slotCount = 5;
  static LogSubSystem& SubSys;

  CrystalInstance();
  // New to the player.
  explicit CrystalInstance(Ref<CrystalAttributeData> a_attributes, int32_t a_startingLevel = 1);
  explicit CrystalInstance(QSJsonReader& a_reader);
  ~CrystalInstance() override;

  CitizenData* Owner() const;  // the player's unit that wears it; none while it lies in the inventory
  std::string PrimaryModifierName() const;
  bool IsNew() const;
  void SetIsNew(bool a_isNew);

  // --- Levels ---
  void LevelUp() { ++Level; }
  void LevelDown() { --Level; }
  bool GetCanUpgrade() const;
  bool IsMaxLevel() const { return !GetCanUpgrade(); }
  int32_t GetCurrencyCostToLevelUp() const;
  int32_t GetCurrencySellValue() const;
  const CostTableAddress& GetRemoveCostTableAddress() const;
  // The server decides whether it succeeds, and takes the price in any case. False when nothing could be asked. The
  // callback gets the server's reply once this crystal has changed.
  using UpgradeHandler = std::function<void(const QVServiceClient::ServiceResponse*)>;
  bool RequestLevelUp(const CrystalInventory& a_inventory, Enums::RTYPE a_primaryCostType, int32_t a_primaryCost,
                      Ref<PayThroughTemplate> a_payThroughTemplate, int32_t a_secondaryCost, UpgradeHandler a_callback);
  bool RequestLevelUp(const CrystalSlotData& a_slotData, Enums::RTYPE a_primaryCostType, int32_t a_primaryCost,
                      Ref<PayThroughTemplate> a_payThroughTemplate, int32_t a_secondaryCost, UpgradeHandler a_callback);
  void HandleUpgradeCrystalResponse(const CrystalUpgradeResponse& a_response, Enums::RTYPE a_primaryCostType,
                                    int32_t a_primaryCost, const PayThroughTemplate* a_payThroughTemplate,
                                    int32_t a_secondaryCost);

  // --- Modifiers ---
  int32_t MaxSecondaryModifierCount() const;
  int32_t ActiveSecondaryModifierCount() const;
  int32_t GetSecondaryUnlockLevel(int32_t a_index) const;  // 0 beyond the list
  bool HasValidPrimaryModifier() const;
  Ref<CrystalPropertyModifier> GetPrimaryPropertyModifier() const;
  Ref<CrystalPropertyModifier> GetNextLevelPrimaryPropertyModifier() const;
  bool HasSecondaryPropertyModifierAtIndex(int32_t a_index) const;
  bool IsSecondaryPropertyModiferValidAtIndex(int32_t a_index) const;
  std::string GetSecondaryPropertyModiferNameAtIndex(int32_t a_index) const;  // "<unknown>" where there is none
  Ref<CrystalPropertyModifier> GetSecondaryPropertyModifier(int32_t a_index) const;
  Ref<CrystalPropertyModifier> GetSecondaryPropertyModifierAtLevel(int32_t a_level) const;

  static LocalizationText* GetCrystalDisplayName(const CrystalAttributeData& a_attributes);  // of its set
  std::string ToString() const override;

  Ref<CrystalAttributeData> AttributeData;
  int32_t Level = 0;
};

}  // namespace qorv
