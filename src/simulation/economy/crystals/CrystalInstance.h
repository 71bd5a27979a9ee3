// A crystal that the player owns, with its attributes and level.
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
  // Marks the crystal as new.
  explicit CrystalInstance(Ref<CrystalAttributeData> a_attributes, int32_t a_startingLevel = 1);
  explicit CrystalInstance(QSJsonReader& a_reader);
  ~CrystalInstance() override;

  CitizenData* Owner() const;  // the player's unit that wears it; null if it is in the inventory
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
  // Asks the server to upgrade the crystal. The server charges the price even if the upgrade fails. Returns false if
  // the request cannot be sent. a_callback receives the response after this crystal has been updated.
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
  int32_t GetSecondaryUnlockLevel(int32_t a_index) const;  // 0 if there is none
  bool HasValidPrimaryModifier() const;
  Ref<CrystalPropertyModifier> GetPrimaryPropertyModifier() const;
  Ref<CrystalPropertyModifier> GetNextLevelPrimaryPropertyModifier() const;
  bool HasSecondaryPropertyModifierAtIndex(int32_t a_index) const;
  bool IsSecondaryPropertyModiferValidAtIndex(int32_t a_index) const;
  std::string GetSecondaryPropertyModiferNameAtIndex(int32_t a_index) const;  // "<unknown>" if there is none
  Ref<CrystalPropertyModifier> GetSecondaryPropertyModifier(int32_t a_index) const;
  Ref<CrystalPropertyModifier> GetSecondaryPropertyModifierAtLevel(int32_t a_level) const;

  // The name of its set. May return null.
  static LocalizationText* GetCrystalDisplayName(const CrystalAttributeData& a_attributes);
  std::string ToString() const override;

  Ref<CrystalAttributeData> AttributeData;
  int32_t Level = 0;
};

}  // namespace qorv
