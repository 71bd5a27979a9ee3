#include <unistd.h>

#include "driver/servers/TestGameServer.h"
#include "localisation/LocalizationText.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/GuildInfo.h"
#include "services/guild/QorvGuildManager.h"
#include "services/mailbox/QorvMailFactory.h"
#include "services/mailbox/QorvMailboxManager.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/purchases/Purchasing.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/LootBundle.h"
#include "store/shop/purchases/QorvCatalogPurchaseProcess.h"
#include "store/shop/purchases/QorvDustStoreCrystalSlotPurchaseProcess.h"
#include "store/shop/purchases/QorvDustStoreMeteorSlotPurchaseProcess.h"
#include "store/shop/purchases/QorvTokenPurchaseProcess.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "store/shop/shelves/QorvDustStoreCrystalSlotItem.h"
#include "store/shop/shelves/QorvDustStoreMeteorSlotItem.h"
#include "store/shop/shelves/QorvStoreCategory.h"
#include "store/shop/shelves/QorvTokenStoreItem.h"
#include "tools/crash_test/Balances.h"
#include "tools/crash_test/SharedState.h"
#include "tools/crash_test/SimulatedPlayer.h"

namespace qorv {

namespace {

const auto c_onConfirmed = [] { ++SharedState::Shared().confirmed; };

void AddFault(const std::string& a_text) {
  SharedState::Shared().AddFault(a_text);
}

void StartPurchase(const Ref<QorvShopProcess>& a_purchase) {
  ++SharedState::Shared().requested;
  QorvStoreManager::Get().ProcessQueue().EnqueueProcess(a_purchase);
}

// Returns the current items of a shelf.
template <class Item>
std::vector<Ref<Item>> ItemsOfShelf(const char* a_shelf) {
  std::vector<Ref<Item>> found;
  for (const Ref<QorvStoreCategory>& shelf : QorvStoreManager::Get().GetAllCategories()) {
    if (shelf->name() != a_shelf) continue;
    for (int i = 0; i < 3; ++i) {
      shelf->RequiresRefresh();
      TestGameServer::Frames([&] { return shelf->IsRefreshing(); });
    }
    std::vector<Ref<QorvStoreItem>> items;
    shelf->GetStoreItems(items);
    for (const Ref<QorvStoreItem>& item : items) {
      if (const Ref<Item> one = As<Item>(item)) found.push_back(one);
    }
  }
  if (found.empty()) AddFault(std::string("no items on the shelf ") + a_shelf);
  return found;
}

}  // namespace

// Returns when the test has simulated its faults; the process may be killed at any time afterwards.
void SimulatedPlayer::WaitForStart() {
  SharedState& state = SharedState::Shared();
  state.sold = 0;
  state.phase = SharedState::Ready;
  while (state.phase != SharedState::Acting) ::usleep(50);
}

void SimulatedPlayer::Perform(PlayerAction a_action) {
  const int times = m_random() % 3 == 0 ? 2 : 1;
  switch (a_action) {
    case PlayerAction::Money:
      return BuyMoney();
    case PlayerAction::Gold:
      return BuyItem("gold_small", times);
    case PlayerAction::Dust:
      return BuyItem("dust_small", times);
    case PlayerAction::Safe:
      return BuyItem("safe_wooden", times);
    case PlayerAction::Bundle:
      return BuyItem("bundle_starter", 1);
    case PlayerAction::Tokens:
      return BuyTokens(times);
    case PlayerAction::Crystal:
      return BuyCrystal();
    case PlayerAction::Meteor:
      return BuyMeteor();
    case PlayerAction::Mail:
      return CollectMail();
    case PlayerAction::Gift:
      return CollectGift();
    case PlayerAction::Request:
      return RequestTokens();
    case PlayerAction::Donate:
      return DonateTokens(times);
    case PlayerAction::Idle:
      return WaitForStart();
  }
}

// Buys with real money; the device's store asks for confirmation.
void SimulatedPlayer::BuyMoney() {
  WaitForStart();
  ++SharedState::Shared().requested;
  Purchasing::Purchase("tp_small", [](const Purchasing::Response& a_answer) {
    if (a_answer.ResponseCode == 0) c_onConfirmed();
  });
  RunFrames(20, [&] { return MessageBox().IsOpen(); });
  RunFrames(0.2);
  const bool isPaidLater = m_random() % 8 == 0;
  if (isPaidLater && MessageBox().IsOpen() && MessageBox().Press("Buttons/Green").empty()) return;
  if (MessageBox().IsOpen()) MessageBox().Press("Buttons/Go");
}

void SimulatedPlayer::BuyItem(const char* a_sku, int a_times) {
  const Ref<Item> item(Catalog::Get().GetItem(a_sku));
  if (!item) return AddFault(std::string("no item ") + a_sku);
  WaitForStart();
  for (int i = 0; i < a_times; ++i) {
    const auto storeItem = New<QorvCatalogStoreItem>(item, false);
    StartPurchase(New<QorvCatalogPurchaseProcess>(storeItem, c_onConfirmed, nullptr, nullptr, nullptr));
  }
}

void SimulatedPlayer::BuyTokens(int a_times) {
  const auto items = ItemsOfShelf<QorvTokenStoreItem>("Token");
  if (items.empty()) return;
  const Ref<QorvTokenStoreItem> item = PickRandom(items);
  WaitForStart();
  for (int i = 0; i < a_times; ++i) StartPurchase(New<QorvTokenPurchaseProcess>(item, c_onConfirmed));
}

void SimulatedPlayer::BuyCrystal() {
  const auto items = ItemsOfShelf<QorvDustStoreCrystalSlotItem>("DustCrystal");
  if (items.empty()) return;
  WaitForStart();
  StartPurchase(New<QorvDustStoreCrystalSlotPurchaseProcess>(PickRandom(items), c_onConfirmed, nullptr));
}

void SimulatedPlayer::BuyMeteor() {
  const auto items = ItemsOfShelf<QorvDustStoreMeteorSlotItem>("DustMeteor");
  if (items.empty()) return;
  WaitForStart();
  StartPurchase(
      New<QorvDustStoreMeteorSlotPurchaseProcess>(PickRandom(items), c_onConfirmed, nullptr, nullptr, nullptr));
}

void SimulatedPlayer::CollectMail() {
  QorvMailboxManager& mailbox = *QorvMailboxManager::InstanceAsQorvMailboxManager();
  std::vector<Ref<MailFactory::MessageData>> mails;
  mailbox.DownloadMail();
  for (int i = 0; i < 10 && mails.empty(); ++i) {
    TestGameServer::Pass(i == 0 ? 0.25f : 6);
    for (const auto& mail : mailbox.Mail()) {
      if (mail->Subject() == Balances::c_mail) mails.push_back(mail);
    }
  }
  if (mails.empty()) return AddFault("the mail did not arrive");
  WaitForStart();
  for (const auto& mail : mails) {
    ++SharedState::Shared().requested;
    mailbox.CollectMessage(mail);
  }
}

void SimulatedPlayer::CollectGift() {
  LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  for (int i = 0; i < 10 && player->SocialGifts().empty(); ++i) {
    player->PollNow();
    TestGameServer::Pass(5);
  }
  if (player->SocialGifts().empty()) return AddFault("the gift did not arrive");
  WaitForStart();
  ++SharedState::Shared().requested;
  player->CollectGifts(nullptr, nullptr, "");
}

void SimulatedPlayer::RequestTokens() {
  const auto& unit = PlayerData::Current()->Town->GetCitizenDataByID(1);
  WaitForStart();
  ++SharedState::Shared().requested;
  QorvGuildManager::Instance()->MakeTokenRequest(
      New<CitizenTokenRequestData>(*unit, 10, QorvUserManager::LocalPlayerHandleID()),
      [](const Ref<LocalizationText>& a_error) {
        if (!a_error) c_onConfirmed();
      });
  RunFrames(0.3);
  // Updates the guild while the other member donates.
  for (int i = 0; i < 1000; ++i) {
    QorvGuildManager::Instance()->ForceGuildInfoUpdate();
    RunFrames(0.05);
  }
}

void SimulatedPlayer::DonateTokens(int a_times) {
  static bool s_isLoaded = false;  // static, because the callback may be called after the function has returned
  QorvGuildManager& guilds = *QorvGuildManager::Instance();
  QorvGuildManager::OnGuildInfoRetrieved.Add(nullptr, [] { s_isLoaded = true; });
  guilds.ForceGuildInfoUpdate();
  TestGameServer::Frames([] { return !s_isLoaded; });
  const QorvGuildInfo* guild = guilds.LocalGuildInfo();
  if (!guild) return AddFault("no guild");
  for (const Ref<TokenRequest>& request : guild->ActiveTokenRequests()) {
    if (request->m_data->PlayerID() == QorvUserManager::LocalPlayerHandleID()) continue;
    WaitForStart();
    for (int i = 0; i < a_times; ++i) {
      ++SharedState::Shared().requested;
      guilds.DonateTokens(request->m_id, 1, [](TokenDonationResponse&) { c_onConfirmed(); }, nullptr);
    }
    return guilds.ForceGuildInfoUpdate();
  }
  AddFault("there is no token request");
}

}  // namespace qorv
