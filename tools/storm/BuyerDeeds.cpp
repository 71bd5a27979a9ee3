/*
 * Carries out the deeds, each in the same order: prepare, call Begin, send the request.
 * Preparation that fails adds a fault and returns before Begin, which Live turns into the phase
 * Over. Begin blocks until the storm lets the client act, so the request itself falls into the
 * time when the process can be killed. Requests raise pressed on the board, and the callbacks of
 * purchases, token requests and donations raise told; mail and gifts are counted as pressed alone.
 */
#include <unistd.h>

#include "Board.h"
#include "Books.h"
#include "Buyer.h"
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

namespace qorv {

namespace {

// Captures nothing and touches just the shared board, so it can run long after the function that
// passed it on has returned.
const auto c_told = [] { ++Board::Shared().told; };

void AddFault(const std::string& a_text) {
  Board::Shared().AddFault(a_text);
}

// Counts before queueing: a kill between the two lines leaves pressed one too high, whereas the
// other order could leave a purchase that nobody seems to have requested.
void Ask(const Ref<QorvShopProcess>& a_purchase) {
  ++Board::Shared().pressed;
  QorvStoreManager::Instance()->ProcessQueue().EnqueueProcess(a_purchase);
}

// Returns the current items of a shelf.
template <class Item>
std::vector<Ref<Item>> Today(const char* a_shelf) {
  std::vector<Ref<Item>> found;
  for (const Ref<QorvStoreCategory>& shelf : QorvStoreManager::Instance()->GetAllCategories()) {
    if (shelf->name() != a_shelf) continue;
    // Each refresh is waited for before the next begins, so the items are not read in the middle
    // of one.
    for (int i = 0; i < 3; ++i) {
      shelf->RequiresRefresh();
      TestGameServer::Frames([&] { return shelf->IsRefreshing(); });
    }
    std::vector<Ref<QorvStoreItem>> items;
    shelf->GetStoreItems(items);
    for (const Ref<QorvStoreItem>& item : items) {
      // Items of another type on the same shelf are dropped.
      if (const Ref<Item> one = As<Item>(item)) found.push_back(one);
    }
  }
  if (found.empty()) AddFault(std::string("nothing on the shelf ") + a_shelf);
  return found;
}

}  // namespace

// From here on, faults can be simulated and processes killed.
void Buyer::Begin() {
  Board& board = Board::Shared();
  // Sales from before the deed must not count. The reset has to come before Ready, because the
  // storm may let the client act right after that.
  board.sold = 0;
  // Releases Client::Prepare. No frames run while waiting for Acting, so the game stands still
  // until then.
  board.phase = Board::Ready;
  while (board.phase != Board::Acting) ::usleep(50);
}

void Buyer::Do(Deed a_deed) {
  // One deed in three is doubled where the deed allows it: a draw of 9 gives 2, a draw of 10 gives
  // 1. The same seed gives the same draws.
  const int times = m_random() % 3 == 0 ? 2 : 1;
  switch (a_deed) {
    case Deed::Money:
      return BuyMoney();
    case Deed::Gold:
      return BuyArticle("gold_small", times);
    case Deed::Dust:
      return BuyArticle("dust_small", times);
    case Deed::Safe:
      return BuyArticle("safe_wooden", times);
    case Deed::Bundle:
      return BuyArticle("bundle_starter", 1);
    case Deed::Tokens:
      return BuyTokens(times);
    case Deed::Crystal:
      return BuyCrystal();
    case Deed::Meteor:
      return BuyMeteor();
    case Deed::Mail:
      return CollectMail();
    case Deed::Gift:
      return CollectGift();
    case Deed::Ask:
      return AskForTokens();
    case Deed::Give:
      return GiveTokens(times);
    case Deed::Idle:
      // Requests nothing; the client just keeps running while it can be killed.
      return Begin();
  }
}

// Buys with real money; the device's store asks for confirmation.
void Buyer::BuyMoney() {
  // Nothing needs preparing here, so even the opening of the confirmation falls into the time when
  // the client can be killed.
  Begin();
  ++Board::Shared().pressed;
  Purchasing::Purchase("tp_small", [](const Purchasing::Response& a_answer) {
    if (a_answer.ResponseCode == 0) c_told();
  });
  // Waits up to 20 real seconds for the box, then a little longer before pressing. The box is
  // looked up anew at each use, since it may have closed in between.
  Run(20, [&] { return MessageBox().IsOpen(); });
  Run(0.2);
  const bool isPaidLater = m_random() % 8 == 0;
  // About one purchase in eight presses the green button and leaves the rest to Live's frames. If
  // Press returns a text instead of an empty one, the ordinary button is tried below.
  if (isPaidLater && MessageBox().IsOpen() && MessageBox().Press("Buttons/Green").empty()) return;
  if (MessageBox().IsOpen()) MessageBox().Press("Buttons/Go");
}

void Buyer::BuyArticle(const char* a_sku, int a_times) {
  // Looked up before Begin, so an unknown article ends as Over and not as a purchase that fails.
  const Ref<Item> article(Catalog::Instance()->GetItem(a_sku));
  if (!article) return AddFault(std::string("no article ") + a_sku);
  Begin();
  for (int i = 0; i < a_times; ++i) {
    // Each purchase gets its own item and process. With two, both are queued without a frame in
    // between, so the second is requested before the first can finish.
    const auto item = New<QorvCatalogStoreItem>(article, false);
    Ask(New<QorvCatalogPurchaseProcess>(item, c_told, nullptr, nullptr, nullptr));
  }
}

void Buyer::BuyTokens(int a_times) {
  const auto items = Today<QorvTokenStoreItem>("Token");
  if (items.empty()) return;
  // Chosen once, outside the loop, so a doubled deed buys the same item twice.
  const Ref<QorvTokenStoreItem> item = Any(items);
  Begin();
  for (int i = 0; i < a_times; ++i) Ask(New<QorvTokenPurchaseProcess>(item, c_told));
}

void Buyer::BuyCrystal() {
  const auto items = Today<QorvDustStoreCrystalSlotItem>("DustCrystal");
  if (items.empty()) return;
  Begin();
  // Any needs a list that is not empty, which the check above ensures.
  Ask(New<QorvDustStoreCrystalSlotPurchaseProcess>(Any(items), c_told, nullptr));
}

void Buyer::BuyMeteor() {
  const auto items = Today<QorvDustStoreMeteorSlotItem>("DustMeteor");
  if (items.empty()) return;
  Begin();
  Ask(New<QorvDustStoreMeteorSlotPurchaseProcess>(Any(items), c_told, nullptr, nullptr, nullptr));
}

void Buyer::CollectMail() {
  QorvMailboxManager& mailbox = *QorvMailboxManager::InstanceAsQorvMailboxManager();
  std::vector<Ref<MailFactory::MessageData>> mails;
  mailbox.DownloadMail();
  for (int i = 0; i < 10 && mails.empty(); ++i) {
    // The first look comes after 0.25, the nine others after 6 each, 54.25 in total at most.
    TestGameServer::Pass(i == 0 ? 0.25f : 6);
    for (const auto& mail : mailbox.Mail()) {
      // The outer loop stops after the first round that finds something, so no mail enters the
      // list twice.
      if (mail->Subject() == Books::c_mail) mails.push_back(mail);
    }
  }
  if (mails.empty()) return AddFault("the mail does not arrive");
  Begin();
  for (const auto& mail : mails) {
    // Each matching mail counts as a request of its own, so pressed can exceed 1.
    ++Board::Shared().pressed;
    mailbox.CollectMessage(mail);
  }
}

void Buyer::CollectGift() {
  LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  // Polls up to ten times, 5 apart, and stops at the first gift.
  for (int i = 0; i < 10 && player->SocialGifts().empty(); ++i) {
    player->PollNow();
    TestGameServer::Pass(5);
  }
  if (player->SocialGifts().empty()) return AddFault("the gift does not arrive");
  Begin();
  ++Board::Shared().pressed;
  player->CollectGifts(nullptr, nullptr, "");
}

void Buyer::AskForTokens() {
  const auto& unit = PlayerData::Current()->Town->GetCitizenDataByID(1);
  Begin();
  ++Board::Shared().pressed;
  QorvGuildManager::Instance()->MakeTokenRequest(
      New<CitizenTokenRequestData>(*unit, 10, QorvUserManager::LocalPlayerHandleID()),
      [](const Ref<LocalizationText>& a_error) {
        // A refused request stays pressed but not told.
        if (!a_error) c_told();
      });
  Run(0.3);
  // Updates the guild while the other member donates.
  for (int i = 0; i < 1000; ++i) {
    QorvGuildManager::Instance()->ForceGuildInfoUpdate();
    Run(0.05);
  }
}

void Buyer::GiveTokens(int a_times) {
  static bool s_isThere = false;  // static, because the callback may be called after the function has returned
  QorvGuildManager& guilds = *QorvGuildManager::Instance();
  // Registered before the update is forced, so its answer cannot be missed. A process does one
  // deed, so the flag is still false here.
  QorvGuildManager::OnGuildInfoRetrieved.Add(nullptr, [] { s_isThere = true; });
  guilds.ForceGuildInfoUpdate();
  TestGameServer::Frames([] { return !s_isThere; });
  const QorvGuildInfo* guild = guilds.LocalGuildInfo();
  if (!guild) return AddFault("no guild");
  for (const Ref<TokenRequest>& request : guild->ActiveTokenRequests()) {
    // The player's own request may be in the list too and is passed over.
    if (request->m_data->PlayerID() == QorvUserManager::LocalPlayerHandleID()) continue;
    // Runs once although it stands in a loop, because the function returns after the first request
    // from someone else.
    Begin();
    for (int i = 0; i < a_times; ++i) {
      ++Board::Shared().pressed;
      // Gives one token per call, so a doubled deed makes two separate donations.
      guilds.DonateTokens(
          request->m_id, 1, [](TokenDonationResponse&) { c_told(); }, nullptr);
    }
    return guilds.ForceGuildInfoUpdate();
  }
  AddFault("there is no token request");
}

}  // namespace qorv
