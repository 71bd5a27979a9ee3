// Messages and responses of the game server for upgrading, equipping and generating crystals. The server defines the
// names.
#pragma once

#include <string>
#include <vector>

#include "simulation/economy/safes/CostTableData.h"

namespace qorv {

class CrystalAttributeData;

class CrystalUpgradeMessage : public Object {
  QORV_TYPE(CrystalUpgradeMessage, Object)
 public:
  std::string PlayerHandleID;
  int32_t Index = 0;  // of the crystal in the inventory, or of the slot
  int32_t PrimaryCost = 0;
  int32_t SecondaryCost = 0;
};

class CrystalUpgradeSlotMessage : public CrystalUpgradeMessage {
  QORV_TYPE(CrystalUpgradeSlotMessage, CrystalUpgradeMessage)
 public:
  std::string ResourceID;  // id of the citizen's tokens
};

class CrystalUpgradeResponse : public Object {
  QORV_TYPE(CrystalUpgradeResponse, Object)
 public:
  bool Success = false;
  int32_t DustRequired = 0;  // the whole price; a part of it may have been paid with the secondary cost
};

class CrystalEquipMessage : public CostTableMessage {
  QORV_TYPE(CrystalEquipMessage, CostTableMessage)
 public:
  int32_t Index = 0;
  std::string OwnerResourceID;
};

class CrystalEquipActionResponse : public CostTableResponse {
  QORV_TYPE(CrystalEquipActionResponse, CostTableResponse)
};

class GenerateCrystalMessage : public Object {
  QORV_TYPE(GenerateCrystalMessage, Object)
 public:
  int32_t GeneratorID = 0;
  int32_t Count = 0;
};

class GeneratedCrystalResponse : public Object {
  QORV_TYPE(GeneratedCrystalResponse, Object)
 public:
  GeneratedCrystalResponse();
  ~GeneratedCrystalResponse() override;
  std::vector<Ref<CrystalAttributeData>> AttributeData;
};

class PurchaseCrystalPackResponse : public Object {
  QORV_TYPE(PurchaseCrystalPackResponse, Object)
 public:
  PurchaseCrystalPackResponse();
  ~PurchaseCrystalPackResponse() override;
  std::vector<Ref<CrystalAttributeData>> GeneratedCrystalData;
};

}  // namespace qorv
