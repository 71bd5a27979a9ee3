// Manages the game's currencies: gold, TP, dust and the tokens of each citizen and tower. Each change of these amounts
// in the player's data must also be applied to its currency, which records it in the ledger.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/types/Enums.h"
#include "platform/ports/ServiceManagers.h"
#include "serialization/ETLAttributes.h"
#include "simulation/economy/currency/CurrencyInstance.h"
#include "simulation/economy/currency/TransactionID.h"

namespace qorv {

class ITokenResourceObject;
class LogSubSystem;
class PlayerData;

struct QorvCurrencyConverter {
  static constexpr const char* GOLD_BASIC_CURRENCY = "QV-QS-BASIC-1";
  static constexpr const char* TP_PREMIUM_CURRENCY = "QV-QS-PREMIUM-1";
  static constexpr const char* DUST_BASIC_CURRENCY = "QV-QS-BASIC-2";
  static Enums::RTYPE GetResourceTypeForCurrencyName(std::string_view a_currencyName);  // NONE if the name is unknown
};

// The description of a kind of token for the ETL export.
class TokenResourceETLObject : public Object {
  QORV_TYPE(TokenResourceETLObject, Object)
 public:
  int32_t TemplateID = 0;
  std::string TokenResourceId;
  std::string ResourceName;
  std::string DebugName;
};

class QorvCurrencyManager : public Object, public ICurrencyManager, public IETLGenerator {
  QORV_TYPE(QorvCurrencyManager, Object)
 public:
  static LogSubSystem& SubSys;

  QorvCurrencyManager();
  ~QorvCurrencyManager() override;
  static QorvCurrencyManager* Instance();  // null before the game scene has started

  static bool CanAdjustBalance();  // true while a game exists
  static int32_t CurrentGameLevel();

  CurrencyInstance& GOLD() const { return *m_gold; }
  CurrencyInstance& TP() const { return *m_tp; }
  CurrencyInstance& DUST() const { return *m_dust; }
  CurrencyInstance* GetCurrencyForResource(Enums::RTYPE a_resourceType) const;  // null for other resources
  CurrencyInstance* GetTokenCurrency(const std::string& a_tokenResourceID) const;

  void StartExchange() override;  // also attaches all currencies
  void AttachCurrencyToExchange();
  void InitializeCurrencies(const PlayerData& a_playerData);
  void LedgerResourceTokenChange(const std::string& a_tokenResourceID, int32_t a_delta, const PurchaseInfo& a_info);

  static std::string GenerateTransactionID() { return qorv::GenerateTransactionID(); }
  std::vector<Ref<Object>> GetETLObjects() override;          // one for each kind of token
  static uint32_t StoreTemplateID(const std::string& a_sku);  // id of a shop item in the ledger

  // --- Item types of transactions ---
  static Ref<LedgerItemType> GetItemTypeForResoruceID(const std::string& a_tokenResourceID);
  static Ref<LedgerItemType> GetItemTypeForResoruce(const ITokenResourceObject& a_tokenObject);
  static Ref<LedgerItemType> GoldItemType() {
    return GetItemTypeForResoruceID(QorvCurrencyConverter::GOLD_BASIC_CURRENCY);
  }
  static Ref<LedgerItemType> TPItemType() {
    return GetItemTypeForResoruceID(QorvCurrencyConverter::TP_PREMIUM_CURRENCY);
  }
  static Ref<LedgerItemType> DustItemType() {
    return GetItemTypeForResoruceID(QorvCurrencyConverter::DUST_BASIC_CURRENCY);
  }
  static Ref<LedgerItemType> CrystalUnequipType() { return Named("CrystalUnequip"); }
  static Ref<LedgerItemType> CrystalLevelType() { return Named("CrystalLevelChance"); }
  static Ref<LedgerItemType> SafeUnlockType() { return Named("SafeUnlock"); }
  static Ref<LedgerItemType> CreateGuildType() { return Named("CreateGuild"); }
  static Ref<LedgerItemType> ClearSingleExhaustionType() { return Named("ClearSingleExhaustion"); }
  static Ref<LedgerItemType> ClearAllExhaustionType() { return Named("ClearAllExhaustion"); }
  static Ref<LedgerItemType> ChangeGuildMasterType() { return Named("ChangeGuildMaster"); }
  static Ref<LedgerItemType> ChangeGuilBannerType() { return Named("ChangeGuildBanner"); }
  static Ref<LedgerItemType> CrystalCapacityIncreaseType() { return Named("CrystalInventoryIncrease"); }
  static Ref<LedgerItemType> TokenLevelType() { return Named("TokenLevel"); }
  static Ref<LedgerItemType> PeriodicPOIReroll() { return Named("DailyPOIReroll"); }
  static Ref<LedgerItemType> TokenDonateType() { return Named("TokenDonate"); }
  static Ref<LedgerItemType> ExternalMessageRewardType() { return Named("ExternalMessageReward"); }
  static Ref<LedgerItemType> EventBoosterType() { return Named("EventBooster"); }
  static Ref<LedgerItemType> DustStoreCrystalSlotType() { return Named("DustStoreCrystalSlot"); }
  static Ref<LedgerItemType> DustStoreMeteorSlotType() { return Named("DustStoreMeteorSlot"); }

 private:
  struct TokenCurrency {
    std::string id;
    int32_t templateID;
    bool isTower;
    Ref<CurrencyInstance> currency;
  };
  static Ref<LedgerItemType> Named(const char* a_name) {
    return Ref<LedgerItemType>(LedgerItemType::GetItemType(a_name));
  }
  static Routine ReconcileBalancesCR(Ref<QorvCurrencyManager> a_self);
  static void ReconcileCurrencyBalance(const CurrencyInstance& a_currency, int64_t a_balance);
  void HandleChange(Currency& a_currency, const Decimal& a_change, const PurchaseInfo& a_info);

  Ref<CurrencyInstance> m_gold;
  Ref<CurrencyInstance> m_tp;
  Ref<CurrencyInstance> m_dust;
  std::vector<TokenCurrency> m_tokens;  // towers first, then citizens
};

}  // namespace qorv
