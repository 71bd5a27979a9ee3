#include "store/catalog/CatalogManager.h"

#include <algorithm>

#include "assets/patching/AssetFactoryPatcher.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "localisation/QVLocale.h"
#include "net/Account.h"
#include "net/Reachability.h"
#include "platform/tasks/Runnable.h"
#include "platform/tasks/TaskProcessor.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/purchases/Factory.h"
#include "store/purchases/Manager.h"
#include "store/purchases/Purchasing.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {

QORV_DESCRIBE(CatalogManager) {
  type.Implements<ICatalogManager>();
}

CatalogManager::CatalogManager()
    : m_messagePendingPurchase(New<LocalizationText>("Shared", "PurchaseOfAnotherAccount")) {}
CatalogManager::~CatalogManager() = default;

void CatalogManager::OnStarted() {
  QVLocale::Get().OnLocaleChanged.Add(this, &CatalogManager::OnLocaleChanged);
  Account::OnChanged.Add(this, &CatalogManager::OnAccountChanged);
}
void CatalogManager::OnLocaleChanged(const Culture& /*a_culture*/, const std::string& /*a_isoCode*/) {
  LoadCatalogAsync();
}
// The catalog and unfinished purchases depend on the account.
void CatalogManager::OnAccountChanged() {
  if (!m_isStoreStarted) return;
  LoadCatalogAsync();
  OnStoreOpened();
}

// --- Starting the store ---

void CatalogManager::StartStore() {
  if (m_isStoreStarted || m_isLoading) return;
  m_isLoading = true;
  Start(StartStoreCR());
}

Routine CatalogManager::StartStoreCR() {
  Factory::SetAssetLoader(AssetFactoryPatcher::Instance());
  LoadSkuTemplateIDs();
  QorvCurrencyManager::Instance()->StartExchange();
  bool isChecked = false;
  Reachability::Check([&](ReachabilityStatus) { isChecked = true; });
  co_await While([&] { return !isChecked; });
  Catalog::DelayLoadingImages = true;
  Store::Manager::OpenStore();
  co_await While([] { return !Store::Manager::IsOpen(); });
  Purchasing::PendingPrompt.Add(this, &CatalogManager::OnPendingPurchasePrompt);
  co_await While([] { return !Catalog::Get().IsCatalogLoaded(); });
  Fill();
  m_isStoreStarted = true;
  m_isLoading = false;
  OnLoaded.Raise();
  OnStoreOpened();
  Start(CheckPendingPurchasesCR());
}

// --- Loading the catalog ---

void CatalogManager::LoadCatalogAsync() {
  if (!m_isStoreStarted) return;
  StopLoadAsync();
  m_isLoading = true;
  m_loading = Start(LoadCatalogCR());
}
void CatalogManager::StopLoadAsync() {
  m_loading.Stop();
}

Routine CatalogManager::LoadCatalogCR() {
  Catalog::Get().UpdateFromServer(LoginIDs::CID(), nullptr);
  co_await While([] { return !Catalog::Get().IsCatalogLoaded(); });
  Fill();
  m_isLoading = false;
  OnLoaded.Raise();
}

void CatalogManager::Fill() {
  if (!Catalog::Get().IsCatalogLoaded()) return;
  Guarded(this, "building the categories of the shop", [&] {
    BuildCategories();
    m_isAvailable = true;
  });
}

static int32_t Find(const std::map<std::string, int32_t>& a_ids, const std::string& a_sku) {
  const auto found = a_ids.find(a_sku);
  return found == a_ids.end() ? 0 : found->second;
}
static void Put(std::map<std::string, int32_t>& a_ids, const std::string& a_sku, int32_t a_templateID) {
  if (!a_sku.empty() && a_templateID != 0) a_ids[a_sku] = a_templateID;
}
int32_t CatalogManager::TemplateIDFromBundleSKU(const std::string& a_sku) const {
  return Find(m_bundleSkuTemplateIDs, a_sku);
}
void CatalogManager::TemplateIDFromBundleSKU(const std::string& a_sku, int32_t a_templateID) {
  Put(m_bundleSkuTemplateIDs, a_sku, a_templateID);
}
int32_t CatalogManager::TemplateIDFromProductSKU(const std::string& a_sku) const {
  return Find(m_productSkuTemplateIDs, a_sku);
}
void CatalogManager::TemplateIDFromProductSKU(const std::string& a_sku, int32_t a_templateID) {
  Put(m_productSkuTemplateIDs, a_sku, a_templateID);
}

// --- Interrupted purchases ---

// Waits for a_seconds, or until the connection was lost and is available again, because purchases may have failed
// without it.
static Routine WaitForNextCheckCR(float a_seconds) {
  const double end = Clock::Real() + a_seconds;
  bool wasCut = false;
  while (Clock::Real() < end) {
    const bool isConnected = IsFullConnection(Reachability::CurrentStatus());
    if (wasCut && isConnected) co_return;
    wasCut = !isConnected;
    co_await RealSeconds(1);
  }
}

Routine CatalogManager::CheckPendingPurchasesCR() {
  do {
    while (!CanProcessPendingPurchase() || TaskProcessor::WaitsForPlayer()) co_await RealSeconds(1);
    Purchasing::GetPendingPurchases();
    co_await Through(WaitForNextCheckCR(m_pendingPurchaseCheckTime));
  } while (m_pendingPurchaseCheckTime > 0);
}

LocalizationText* CatalogManager::MessagePendingPurchase() const {
  return m_messagePendingPurchase.Get();
}

void CatalogManager::RejectPendingPurchase(const Item& a_item) {
  m_rejectedPendingPurchasesPID = LoginIDs::PID();
  m_rejectedPendingPurchaseSKUs.push_back(a_item.sku);
}

bool CatalogManager::OnPendingPurchasePrompt(Item& a_purchasedItem, bool a_explicitRequest,
                                             const std::function<void(bool)>& a_callback) {
  std::vector<std::string>& rejected = m_rejectedPendingPurchaseSKUs;
  if (m_rejectedPendingPurchasesPID != LoginIDs::PID()) rejected.clear();
  if (a_explicitRequest) std::erase(rejected, a_purchasedItem.sku);
  if (std::ranges::find(rejected, a_purchasedItem.sku) != rejected.end()) return false;
  if (a_callback) Start(AskPlayerCR(&a_purchasedItem, a_callback));
  return true;
}

// Other purchases wait for the answer, so the message box stays open until the player has answered.
Routine CatalogManager::AskPlayerCR(Ref<Item> a_item, std::function<void(bool)> a_callback) {
  const auto madlibs = New<MadlibBlock>();
  madlibs->AddArg("ITEM", a_item->title);
  const Ref<CatalogManager> self(this);
  const auto onYes = [a_callback] { a_callback(true); };
  const auto onNo = [self, a_item, a_callback] {
    self->RejectPendingPurchase(*a_item);
    a_callback(false);
  };
  MessageBox* box = nullptr;
  while (!box) {
    while (!CanShowPendingPurchase()) co_await RealSeconds(1);
    box = MessageBox::YesNo(m_messagePendingPurchase, onYes, onNo, madlibs);
    if (!box) co_await RealSeconds(1);
  }
  auto* question = As<QorvPlatformMessageBox>(box);
  if (!question) co_return;
  question->SetCloseButtonEnabled(false);
  question->SetStaysUntilAnswered(true);
}

}  // namespace qorv
