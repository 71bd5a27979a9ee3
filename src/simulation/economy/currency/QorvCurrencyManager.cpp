/*
 * Owns a CurrencyInstance for gold, TP, dust and every token resource, and connects them to the
 * exchange, the player's data and the coin service. The constructor collects the tokens from the
 * building and unit tables; a table that is absent at that time adds none. StartExchange attaches
 * the currencies and registers HandleChange, which passes changes on to callbacks and analytics.
 * InitializeCurrencies then sets the balances from the player's data and, for existing players
 * with an account id, starts a routine that books any difference to the coin service.
 */
#include "simulation/economy/currency/QorvCurrencyManager.h"

#include <algorithm>
#include <optional>

#include "foundation/ids/HashAlgorithms.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/Account.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "net/ports/LoginIDsPort.h"
#include "platform/tasks/Runnable.h"
#include "serialization/ETLAttributes.h"
#include "simulation/economy/currency/Ledger.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

QORV_DESCRIBE(TokenResourceETLObject) {
  type.Namespace("QorvSim.Common");
  type.With(New<ETLObjectAttribute>("token_resource"));
  type.Add("TemplateID", &Self::TemplateID).With(New<ETLDataAttribute>("template_id"));
  type.Add("TokenResourceId", &Self::TokenResourceId).With(New<ETLDataAttribute>("resource_id"));
  type.Add("ResourceName", &Self::ResourceName).With(New<ETLDataAttribute>("resource_name"));
  type.Add("DebugName", &Self::DebugName).With(New<ETLDataAttribute>("display_name"));
}
QORV_DESCRIBE(QorvCurrencyManager) {
  type.Implements<ICurrencyManager, IETLGenerator>();
  type.Static("Instance", [] { return Value(static_cast<Object*>(Instance())); });
  type.With(New<JsonCreation>(false));  // this is a singleton
}

LogSubSystem& QorvCurrencyManager::SubSys = LogSubSystem::Create("Currency", LogLevel::All);

// Token resources and unknown names give NONE.
Enums::RTYPE QorvCurrencyConverter::GetResourceTypeForCurrencyName(std::string_view a_currencyName) {
  if (a_currencyName == GOLD_BASIC_CURRENCY) return Enums::RTYPE::GOLD;
  if (a_currencyName == TP_PREMIUM_CURRENCY) return Enums::RTYPE::TP;
  if (a_currencyName == DUST_BASIC_CURRENCY) return Enums::RTYPE::DUST;
  return Enums::RTYPE::NONE;
}

static Ref<QorvCurrencyManager> s_instance;

QorvCurrencyManager::QorvCurrencyManager()
    : m_gold(New<CurrencyInstance>("GOLD", QorvCurrencyConverter::GOLD_BASIC_CURRENCY)),
      m_tp(New<CurrencyInstance>("TP", QorvCurrencyConverter::TP_PREMIUM_CURRENCY)),
      m_dust(New<CurrencyInstance>("DUST", QorvCurrencyConverter::DUST_BASIC_CURRENCY)) {
  // This static reference keeps the manager alive. Constructing another manager replaces the
  // instance.
  s_instance = this;
  const auto add = [this](const auto& a_kinds, bool a_isTower) {
    for (const auto& [id, kind] : a_kinds) {
      int32_t templateID;
      // Units and towers name their template id differently. The check is made at compile time, so
      // one lambda serves both tables.
      if constexpr (requires { kind->UnitTemplateID; }) {
        templateID = kind->UnitTemplateID;
      } else {
        templateID = kind->TemplateID;
      }
      m_tokens.push_back({id, templateID, a_isTower, New<CurrencyInstance>(kind->GetResourceName(), id)});
    }
  };
  const BuildingManager& buildings = BuildingManager::Get();
  // The flag tells InitializeCurrencies whether to look up the template id among the towers or the
  // citizens.
  if (buildings.ResourceIDMap()) add(*buildings.ResourceIDMap(), true);
  const UnitManager& units = UnitManager::Get();
  if (units.Manifest) add(units.Manifest->ResourceIDMap, false);
}
QorvCurrencyManager::~QorvCurrencyManager() = default;

QorvCurrencyManager* QorvCurrencyManager::Instance() {
  return s_instance.Get();
}

bool QorvCurrencyManager::CanAdjustBalance() {
  return Current::Game() != nullptr;
}

int32_t QorvCurrencyManager::CurrentGameLevel() {
  const GameInstance* game = Current::Game();
  return game && game->PlayerTown ? game->PlayerTown->TownLevel() : 0;
}

CurrencyInstance* QorvCurrencyManager::GetCurrencyForResource(Enums::RTYPE a_resourceType) const {
  switch (a_resourceType) {
    case Enums::RTYPE::GOLD:
      return m_gold.Get();
    case Enums::RTYPE::TP:
      return m_tp.Get();
    case Enums::RTYPE::DUST:
      return m_dust.Get();
    default:
      return nullptr;
  }
}

// Returns null for an unknown id. The currency belongs to m_tokens.
CurrencyInstance* QorvCurrencyManager::GetTokenCurrency(const std::string& a_tokenResourceID) const {
  const auto found = std::ranges::find(m_tokens, a_tokenResourceID, &TokenCurrency::id);
  return found == m_tokens.end() ? nullptr : found->currency.Get();
}

void QorvCurrencyManager::StartExchange() {
  // Once the exchange is initialised, further calls do nothing, so the currencies are not attached
  // again either.
  if (Exchange::IsInitialized()) return;
  Exchange::Start();
  AttachCurrencyToExchange();
}

void QorvCurrencyManager::AttachCurrencyToExchange() {
  for (const Ref<CurrencyInstance>& currency : {m_gold, m_tp, m_dust}) currency->AttachToExchange();
  for (const TokenCurrency& token : m_tokens) token.currency->AttachToExchange();
  // Removing the listener first keeps it registered only once if this method runs again. Otherwise
  // each change would be reported twice.
  Currency::CurrencyLog.Remove(this, &QorvCurrencyManager::HandleChange);
  Currency::CurrencyLog.Add(this, &QorvCurrencyManager::HandleChange);
}

// A single listener handles all currencies, because there are hundreds.
void QorvCurrencyManager::HandleChange(Currency& a_currency, const Decimal& a_change, const PurchaseInfo& a_info) {
  // Without a running game, changes such as those made during loading are not reported.
  if (a_change == Decimal() || !CanAdjustBalance()) return;
  CurrencyInstance* changed = GetTokenCurrency(a_currency.ID());
  for (const Ref<CurrencyInstance>& currency : {m_gold, m_tp, m_dust}) {
    if (currency->CurrencyID() == a_currency.ID()) changed = currency.Get();
  }
  // The exchange can hold currencies that this manager does not own.
  if (!changed) return;
  if (changed->OnChanged) {
    // The callback takes 32 bits, so a larger change is clamped. Analytics below receives the
    // exact value.
    changed->OnChanged(*changed, changed->Balance(), CurrencyInstance::ClampToInt32(a_change),
                       Value(a_info.reason).ToText());
  }
  AnalyticsPort::Get().CurrencyChanged(a_currency, a_change, a_info, CurrentGameLevel());
}

void QorvCurrencyManager::InitializeCurrencies(const PlayerData& a_playerData) {
  const bool isNew = a_playerData.IsNew;
  const auto balance = [&](Enums::RTYPE a_type) { return a_playerData.Info->GetResourceBalance(a_type); };
  m_gold->InitializeCurrency(balance(Enums::RTYPE::GOLD), isNew);
  m_tp->InitializeCurrency(balance(Enums::RTYPE::TP), isNew);
  m_dust->InitializeCurrency(balance(Enums::RTYPE::DUST), isNew);
  for (const TokenCurrency& token : m_tokens) {
    int32_t tokens = 0;
    if (const TownData* town = a_playerData.Town.Get()) {
      // At most one of the two pointers is set, depending on the kind of token. If the town has no
      // data for the template, the balance starts at 0.
      const DefenseTowerUnitData* tower = token.isTower ? town->GetTowerDataByID(token.templateID) : nullptr;
      const CitizenData* citizen = token.isTower ? nullptr : town->GetCitizenDataByID(token.templateID);
      tokens = tower ? tower->UpgradeTokens : citizen ? citizen->RewardTokens() : 0;
    }
    token.currency->InitializeCurrency(tokens, isNew);
  }
  // The coin service is asked by account id, so nothing can be compared without one. New players
  // are skipped.
  if (!isNew && !LoginIDsPort::Get().CID().empty()) {
    // The routine outlives this call. The reference passed to it keeps the manager alive while it
    // waits.
    Runnable::Run(ReconcileBalancesCR(Ref<QorvCurrencyManager>(this)), "ReconcileBalances");
  }
}

// Adjusts the balances of the coin service to those of the player's data, which are authoritative. Takes changes into
// account that have not been uploaded yet.
Routine QorvCurrencyManager::ReconcileBalancesCR(Ref<QorvCurrencyManager> a_self) {
  // Lives as long as the routine, so uploads stay blocked until the differences are booked, and
  // also end being blocked on the early return.
  const Ledger::Hold hold;
  const auto isBusy = [&hold] { return !hold.IsSettled(); };
  // While an upload is running, it is unclear whether the answer of the service would already
  // include its changes.
  co_await While(isBusy);
  // Remembered before the request, because the player can switch accounts while the routine waits.
  const int32_t account = Account::Number();
  const std::string cid = LoginIDsPort::Get().CID();
  WebForm form;
  form.Add("cid", cid);
  const std::string url = ClientConfig::Get().GetVeskarURL("CoinService") + "getBalances";
  const Ref<QVWWW::Request> request = QVWWW::RequestContentsWithTransaction(url, cid, std::move(form));
  co_await request;
  // Changes made during the request must also be visible to WithWaiting before the balances are
  // compared.
  co_await While(isBusy);
  if (Account::HasChangedSince(account)) co_return;  // the balances belong to the previous account
  std::map<std::string, int64_t> balances;
  for (const Json& balance : request->json()["result"].Items()) {
    const std::optional<int64_t> amount = balance["balance"].AsInt64();
    // An entry without a numeric balance is left out, so it is not mistaken for a balance of 0.
    if (amount) balances[balance["currency"].AsText().value_or("")] = *amount;
  }
  // Example: the service reports 100 and a change of 20 is waiting, so 120 is expected. If the
  // player has 130, only the missing 10 are booked below.
  balances = Ledger::WithWaiting(std::move(balances));
  const auto reconcile = [&balances](const CurrencyInstance& a_currency) {
    const auto balance = balances.find(a_currency.CurrencyID());
    // A currency without an entry in the map is left as it is.
    if (balance != balances.end()) ReconcileCurrencyBalance(a_currency, balance->second);
  };
  for (const Ref<CurrencyInstance>& currency : {a_self->m_gold, a_self->m_tp, a_self->m_dust}) reconcile(*currency);
  for (const TokenCurrency& token : a_self->m_tokens) reconcile(*token.currency);
}

void QorvCurrencyManager::ReconcileCurrencyBalance(const CurrencyInstance& a_currency, int64_t a_balance) {
  Currency* currency = a_currency.ExchangeCurrency();
  // Must be read before LoadFromStorage replaces the balance.
  const int64_t local = a_currency.Balance();
  if (!currency || local == a_balance) return;
  PurchaseInfo info(LedgerReason::Other);
  info.gameDetails = "Reconcile with VTS";
  // Starts from the balance expected at the service, so that the booked difference leads back to
  // the local one. With 80 here and 100 there, 100 is loaded and 20 subtracted; with 130 here, 30
  // are added. The player's balance ends unchanged, and the ledger receives the difference.
  currency->LoadFromStorage(a_balance);
  if (local < a_balance) {
    currency->Subtract(a_balance - local, &info);
  } else {
    currency->Add(local - a_balance, &info);
  }
}

void QorvCurrencyManager::LedgerResourceTokenChange(const std::string& a_tokenResourceID, int32_t a_delta,
                                                    const PurchaseInfo& a_info) {
  CurrencyInstance* token = GetTokenCurrency(a_tokenResourceID);
  Currency* currency = token ? token->ExchangeCurrency() : nullptr;
  // Nothing is booked for an unknown token or before the currency is attached to the exchange.
  if (!currency) return;
  if (a_delta < 0) {
    currency->Subtract(a_delta, &a_info);
  } else {
    currency->Add(a_delta, &a_info);
  }
}

std::vector<Ref<Object>> QorvCurrencyManager::GetETLObjects() {
  std::vector<Ref<Object>> objects;
  const auto add = [&objects](const auto& a_kind, int32_t a_id) {
    // Kinds without a token resource produce no object.
    if (!a_kind.IsResourceObject()) return;
    const auto object = New<TokenResourceETLObject>();
    object->TemplateID = a_id;
    object->TokenResourceId = a_kind.TokenResourceID();
    object->ResourceName = a_kind.GetResourceName();
    object->DebugName = a_kind.DebugName;
    objects.push_back(object);
  };
  // A manifest that is not loaded contributes nothing, so the result can be incomplete or empty.
  if (UnitManager::Get().Manifest) {
    for (const auto& unit : UnitManager::Get().Manifest->UnitTemplates) add(*unit, unit->UnitTemplateID);
  }
  if (BuildingManager::Get().m_towerdataManifest) {
    for (const auto& tower : BuildingManager::Get().m_towerdataManifest->TowerDataTemplates) {
      add(*tower, tower->TemplateID);
    }
  }
  return objects;
}

uint32_t QorvCurrencyManager::StoreTemplateID(const std::string& a_sku) {
  // Purchases carry a numeric template id, but a SKU is text. The hash depends on the text alone,
  // so a SKU gives the same id in every run. It cannot be turned back into the SKU, and two SKUs
  // can share an id.
  return static_cast<uint32_t>(HashAlgorithms::DJBHash(a_sku));
}

Ref<LedgerItemType> QorvCurrencyManager::GetItemTypeForResoruceID(const std::string& a_tokenResourceID) {
  return Named(a_tokenResourceID.c_str());
}

Ref<LedgerItemType> QorvCurrencyManager::GetItemTypeForResoruce(const ITokenResourceObject& a_tokenObject) {
  return GetItemTypeForResoruceID(a_tokenObject.GetResourceName());
}

}  // namespace qorv
