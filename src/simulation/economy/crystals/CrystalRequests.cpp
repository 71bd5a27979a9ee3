/*
 * Describes the server messages for crystals and carries out the requests to upgrade, equip and
 * unequip them. A request checks its arguments, sends a message and changes the local player data
 * only when a usable response arrives: the payment is booked first, then the crystal or the slots
 * change. Both upgrade routes meet in SendUpgrade and HandleUpgradeCrystalResponse, while
 * equipping and unequipping share EquipMessage, HandleUnequipPayment and OnLost. Callbacks run
 * last, after the local data has been updated, except when OnLost reports a lost response.
 */
#include "simulation/economy/crystals/CrystalRequests.h"

#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/LoginPort.h"

namespace qorv {

QORV_DESCRIBE(CrystalUpgradeMessage) {
  // The type of the primary resource isn't a field of the message; SendUpgrade keeps it on the
  // client for the local payment.
  QORV_FIELDS(PlayerHandleID, Index, PrimaryCost, SecondaryCost);
}
QORV_DESCRIBE(CrystalUpgradeSlotMessage) {
  QORV_FIELDS(ResourceID);
}
QORV_DESCRIBE(CrystalUpgradeResponse) {
  QORV_FIELDS(Success, DustRequired);
}
QORV_DESCRIBE(CrystalEquipMessage) {
  QORV_FIELDS(Index, OwnerResourceID);
}
QORV_DESCRIBE(CrystalEquipActionResponse) {}
QORV_DESCRIBE(GenerateCrystalMessage) {
  QORV_FIELDS(GeneratorID, Count);
}
QORV_DESCRIBE(GeneratedCrystalResponse) {
  QORV_FIELDS(AttributeData);
}

QORV_DESCRIBE(PurchaseCrystalPackResponse) {
  QORV_FIELDS(GeneratedCrystalData);
}

// These are defined here, where CrystalAttributeData is a complete type; the header only declares
// it.
GeneratedCrystalResponse::GeneratedCrystalResponse() = default;
GeneratedCrystalResponse::~GeneratedCrystalResponse() = default;
PurchaseCrystalPackResponse::PurchaseCrystalPackResponse() = default;
PurchaseCrystalPackResponse::~PurchaseCrystalPackResponse() = default;

using Response = ServerActionManager::Response;
using RTYPE = Enums::RTYPE;

// Gives null for a missing response and for a status code other than 0, so that callers need a
// single check before they use the result.
template <class T>
static Ref<T> Result(const Response* a_response) {
  return a_response && a_response->StatusCode == 0 ? a_response->Get<Ref<T>>() : nullptr;
}

// --- Upgrades ---

static void SendUpgrade(const char* a_url, Ref<CrystalUpgradeMessage> a_message, Ref<CrystalInstance> a_crystal,
                        RTYPE a_costType, Ref<PayThroughTemplate> a_rule, CrystalInstance::UpgradeHandler a_callback) {
  // Set here for both routes, so the callers fill in only the index, the costs and, for a slot,
  // the owner.
  a_message->PlayerHandleID = LoginPort::Get().HandleID();
  ServerActionManager::SendVTSRequest(
      a_url, {{"a_upgradeMessage", Value(a_message)}},
      [a_message, a_crystal, a_costType, a_rule, a_callback](const Response* a_response) {
        if (const auto result = Result<CrystalUpgradeResponse>(a_response)) {
          a_crystal->HandleUpgradeCrystalResponse(*result, a_costType, a_message->PrimaryCost, a_rule.Get(),
                                                  a_message->SecondaryCost);
        }
        // Runs after failures too and gets the raw response, so it has to check the outcome
        // itself. On success the crystal has already been updated. The callback may be empty.
        if (a_callback) a_callback(a_response);
      });
}

bool CrystalInstance::RequestLevelUp(const CrystalInventory& a_inventory, RTYPE a_primaryCostType,
                                     int32_t a_primaryCost, Ref<PayThroughTemplate> a_payThroughTemplate,
                                     int32_t a_secondaryCost, UpgradeHandler a_callback) {
  const int32_t index = a_inventory.GetIndexOfCrystal(this);
  // A false result means that nothing was sent and that a_callback won't run. This happens if the
  // crystal isn't in the inventory or if a secondary cost comes without the rule needed to book
  // it. True says only that the request was sent, not that the upgrade succeeded.
  if (index == -1 || (a_secondaryCost > 0 && !a_payThroughTemplate)) return false;
  const auto message = New<CrystalUpgradeMessage>();
  message->Index = index;
  message->PrimaryCost = a_primaryCost;
  message->SecondaryCost = a_secondaryCost;
  SendUpgrade("CrystalAPI/UpgradeInventoryCrystal", message, this, a_primaryCostType, std::move(a_payThroughTemplate),
              std::move(a_callback));
  return true;
}

bool CrystalInstance::RequestLevelUp(const CrystalSlotData& a_slotData, RTYPE a_primaryCostType, int32_t a_primaryCost,
                                     Ref<PayThroughTemplate> a_payThroughTemplate, int32_t a_secondaryCost,
                                     UpgradeHandler a_callback) {
  const std::optional<std::string> owner = a_slotData.GetOwnerResourceID();
  // The server finds the slot through the owner's id, so slots without an owner can't send this
  // request.
  if (!owner || (a_secondaryCost > 0 && !a_payThroughTemplate)) return false;
  const auto message = New<CrystalUpgradeSlotMessage>();
  message->ResourceID = *owner;
  // The slot comes from the crystal itself, while the owner comes from a_slotData. The caller must
  // therefore pass the slots that hold this crystal.
  message->Index = AttributeData->SlotIndex();
  message->PrimaryCost = a_primaryCost;
  message->SecondaryCost = a_secondaryCost;
  SendUpgrade("CrystalAPI/UpgradeSlotCrystal", message, this, a_primaryCostType, std::move(a_payThroughTemplate),
              std::move(a_callback));
  return true;
}

void CrystalInstance::HandleUpgradeCrystalResponse(const CrystalUpgradeResponse& a_response, RTYPE a_primaryCostType,
                                                   int32_t a_primaryCost,
                                                   const PayThroughTemplate* a_payThroughTemplate,
                                                   int32_t a_secondaryCost) {
  PlayerInfoData& player = *PlayerData::Current()->Info;
  const int32_t id = AttributeData->GenerateID();
  // Reported before the payment and before LevelUp, so the balance is the one before paying and
  // the new level has to be worked out. A success at level 3 reports 4, a failure reports 3.
  AnalyticsPort::Get().ArtifactUpgrade(id, player.GetResourceBalance(a_primaryCostType), a_response.Success,
                                       a_response.Success ? Level + 1 : Level);
  const auto info = PurchaseInfo::Booked(LedgerReason::Purchase);
  info->itemType = QorvCurrencyManager::CrystalLevelType();
  info->quantity = 1;
  info->templateId = static_cast<uint32_t>(id);
  info->transactionReferenceNumber = GenerateTransactionID();
  info->gameDetails = std::string("PurchaseUpgradeCrystal:") + (a_response.Success ? "Success" : "Fail");
  // The payment is booked for a failed upgrade as well; only gameDetails and the level tell the
  // two outcomes apart.
  if (a_secondaryCost != 0) {
    // Passes both parts together with the whole price. A price of 100 paid with 60 dust and a
    // secondary cost of 4 arrives as 60, 4 and 100.
    player.HandlePayThrough(a_payThroughTemplate, a_primaryCost, a_secondaryCost, a_response.DustRequired, info.Get());
  } else {
    // Takes the price from the response, not the a_primaryCost that was sent, so the local balance
    // follows the server.
    player.DecrementResource(a_primaryCostType, a_response.DustRequired, info.Get());
  }
  if (a_response.Success) LevelUp();

  const auto upgrade = New<MissionUpgradeCrystalLevelData>();
  // Missions hear of failed attempts too and can tell them apart by this flag.
  upgrade->UpgradeSuccess = a_response.Success;
  TellMissions({upgrade}, ToldTo::Missions);
}

// --- Equipping ---

static int32_t IDOf(const CrystalInstance* a_crystal) {
  // An empty slot gives 0, which then becomes the templateId of the booking.
  return a_crystal ? a_crystal->AttributeData->GenerateID() : 0;
}

static void HandleUnequipPayment(const CostTableResponse& a_response, int32_t a_totalCost, int32_t a_crystalID,
                                 const PayThroughTemplate* a_rule) {
  const auto info = PurchaseInfo::Booked(LedgerReason::Purchase);
  info->itemType = QorvCurrencyManager::CrystalUnequipType();
  info->templateId = static_cast<uint32_t>(a_crystalID);
  info->quantity = 1;
  info->transactionReferenceNumber = GenerateTransactionID();
  info->gameDetails = "UnequipCrystal";
  PlayerInfoData& player = *PlayerData::Current()->Info;
  // Without a secondary amount, the type and amount from the response are deducted directly.
  // Otherwise a_rule is needed, and a_totalCost is the whole price in the primary resource.
  if (a_response.SecondaryAmount < 1) {
    player.DecrementResource(a_response.PrimaryType, a_response.PrimaryAmount, info.Get());
  } else {
    player.HandlePayThrough(a_rule, a_response.PrimaryAmount, a_response.SecondaryAmount, a_totalCost, info.Get());
  }
}

static Ref<CrystalEquipMessage> EquipMessage(const CrystalSlotData& a_slots, int32_t a_index, RTYPE a_type,
                                             int32_t a_primaryAmount, int32_t a_secondaryAmount) {
  const auto message = New<CrystalEquipMessage>();
  // The meaning depends on the request: a position in the inventory for equipping, a slot for
  // unequipping.
  message->Index = a_index;
  message->OwnerResourceID = a_slots.GetOwnerResourceID().value_or("");
  message->PrimaryType = a_type;
  message->PrimaryAmount = a_primaryAmount;
  message->SecondaryAmount = a_secondaryAmount;
  return message;
}

// The server may have changed the slots although the response was lost. Disconnected makes the client load the player
// again.
static std::function<void()> OnLost(CrystalSlotData::ChangedCallback a_callback) {
  return [callback = std::move(a_callback)] {
    // The caller hears of the failure before the connection is given up. Unlike the callback of an
    // upgrade, this one is called without a check and must be set.
    callback(false);
    ServerActionManager::Get().Disconnected(ServerActionManager::ConnectionProblem::CommsError,
                                            "Request Equip crystal returned error");
  };
}

void CrystalSlotData::RequestEquipCrystal(int32_t a_inventoryIndex, RTYPE a_primaryCostType, int32_t a_primaryAmount,
                                          Ref<PayThroughTemplate> a_payThroughTemplate, int32_t a_secondaryAmount,
                                          int32_t a_totalPrimaryCost, bool a_hasPayThroughMinimum, int32_t a_slotIndex,
                                          ChangedCallback a_callback) {
  // Refused without contacting the server; the callback then runs before this method returns.
  if (a_secondaryAmount >= 1 && !a_payThroughTemplate) return a_callback(false);
  const auto message = EquipMessage(*this, a_inventoryIndex, a_primaryCostType, a_primaryAmount, a_secondaryAmount);
  // The lambda outlives this call, so self keeps the slots alive until the response arrives. The
  // message, the rule and the callback are captured as copies of their references or values.
  const auto onDone = [=, self = Ref<CrystalSlotData>(this)](const Response* a_response) {
    const auto result = Result<CrystalEquipActionResponse>(a_response);
    // The response must also match the costs that were sent. If it doesn't, nothing is paid and no
    // slot changes on the client.
    if (!result || !result->IsValidResponse(*message, a_totalPrimaryCost, a_hasPayThroughMinimum)) {
      return a_callback(false);
    }
    // A response with both amounts at 0 books no payment. Otherwise the id of the crystal now in
    // the slot has to be read before EquipCrystal below changes the slots.
    if (result->PrimaryAmount > 0 || result->SecondaryAmount > 0) {
      HandleUnequipPayment(*result, a_totalPrimaryCost, IDOf(self->GetCrystalInSlot(a_slotIndex)),
                           a_payThroughTemplate.Get());
    }
    // The inventory is looked up when the response arrives, not when the request is sent. The
    // callback gets the result of the local change, so it can still receive false after a valid
    // response.
    a_callback(self->EquipCrystal(a_inventoryIndex, *PlayerData::Current()->Info->CrystalInventory));
  };
  // The request isn't repeated automatically: if the first one took effect and only its response
  // was lost, the same index could now mean another crystal.
  ServerActionManager::SendVTSRequest("CrystalAPI/EquipCrystal", {{"a_equipMessage", Value(message)}}, onDone,
                                      {.onFail = OnLost(a_callback), .autoRetry = false});
}

void CrystalSlotData::RequestUnEquipCrystal(int32_t a_slotIndex, RTYPE a_primaryCostType, int32_t a_primaryAmount,
                                            Ref<PayThroughTemplate> a_payThroughTemplate, int32_t a_secondaryAmount,
                                            int32_t a_totalPrimaryCost, bool a_hasPayThroughMinimum,
                                            ChangedCallback a_callback) {
  // The same rule as for equipping: a secondary amount can't be booked without its template.
  if (a_secondaryAmount >= 1 && !a_payThroughTemplate) return a_callback(false);
  const auto message = EquipMessage(*this, a_slotIndex, a_primaryCostType, a_primaryAmount, a_secondaryAmount);
  const auto onDone = [=, self = Ref<CrystalSlotData>(this)](const Response* a_response) {
    const auto result = Result<CrystalEquipActionResponse>(a_response);
    if (!result || !result->IsValidResponse(*message, a_totalPrimaryCost, a_hasPayThroughMinimum)) {
      return a_callback(false);
    }
    // Must run before RemoveCrystal, which takes the crystal out of the slot, because the booking
    // needs its id. Unlike equipping, this books even when both amounts are 0.
    HandleUnequipPayment(*result, a_totalPrimaryCost, IDOf(self->GetCrystalInSlot(a_slotIndex)),
                         a_payThroughTemplate.Get());
    a_callback(self->RemoveCrystal(a_slotIndex, *PlayerData::Current()->Info->CrystalInventory));
  };
  // Not repeated either, since the slot may already be empty on the server when a response is
  // lost.
  ServerActionManager::SendVTSRequest("CrystalAPI/UnEquipCrystal", {{"a_unEquipMessage", Value(message)}}, onDone,
                                      {.onFail = OnLost(a_callback), .autoRetry = false});
}

}  // namespace qorv
