// Links accounts and moves towns between devices through the account page of the options screen.
#include "analytics/marketing/QSMarketingManager.h"
#include "console/CSRCommandProcessor.h"
#include "engine/device/Device.h"
#include "engine/device/Network.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "engine/storage/Preferences.h"
#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/time/Clock.h"
#include "net/Account.h"
#include "net/PersistManager.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"
#include "services/login/providers/DesktopAccounts.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/CatalogManager.h"
#include "store/offers/DMOfferManager.h"
#include "tests/server/Journey.h"
#include "tests/support/NewProcess.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/friends/PlayerAvatarSelectionView.h"
#include "ui/friends/TownNamer.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/login/LinkAccountDialog.h"
#include "ui/options/OptionsView.h"

namespace qorv {
namespace {

bool HasBox() {
  return MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>() != nullptr;
}
std::string BoxText() {
  Journey::Wait([] { return !HasBox(); });
  return Journey::Seen<QorvPlatformMessageBox>().Text("Message");
}
void Answer(const char* a_button) {
  BoxText();
  Journey::Seen<QorvPlatformMessageBox>().Press(a_button);
  TestGameServer::Pass(1);
}
constexpr const char* c_first = "Buttons/Go";
constexpr const char* c_second = "Buttons/Other";
constexpr const char* c_last = "Buttons/Stop";
constexpr const char* c_close = "Window/Close";
constexpr const char* c_anna = c_first;
constexpr const char* c_ben = c_second;
constexpr const char* c_cleo = c_last;

TestScreen OpenLinks() {
  TestScreen(TownHUDUI::Instance()).Press("Side/Options");
  TestGameServer::Pass(2);
  const TestScreen options = Journey::Seen<OptionsView>();
  options.Press("Tabs/Makers/Other");
  TestGameServer::Pass(1);
  return options;
}
void WaitForTown() {
  Journey::Wait([] { return LoginClient::Get().IsLoggingIn() || QorvSimClient::Get().ReconnectingPlayer; });
  TestGameServer::Pass(5);
}
void Link(const TestScreen& a_options, const std::string& a_provider, const char* a_account) {
  a_options.Press(a_provider + "/Button");
  Answer(a_account);
  TestGameServer::Pass(5);
}
// Returns a code that links another device to this town.
std::string RequestCode(const TestScreen& a_options) {
  a_options.Press("Device/Link");
  Answer(c_first);  // this is the old device
  Answer(c_last);   // the new device uses another platform
  TestGameServer::Pass(3);
  const TestScreen canvas(MainUICanvas::Instance());
  EXPECT_NE(canvas.Text("TimeRemainingText"), "");
  return canvas.Text("CodeText");
}
void EnterCode(const TestScreen& a_options, const std::string& a_code) {
  a_options.Press("Device/Link");
  Answer(c_last);  // this is the new device
  TestGameServer::Pass(1);
  const TestScreen dialog = Journey::Seen<LinkAccountDialog>();
  dialog.Type("Code", a_code);
  dialog.Press("Link");
}
void Unlink(const TestScreen& a_options, const std::string& a_provider) {
  a_options.Press(a_provider + "/Button");
  Answer(c_first);
  if (HasBox()) Answer(c_first);  // the first box may offer a replacement
  TestGameServer::Pass(10);
}
bool IsLinked(const TestScreen& a_options, const std::string& a_provider) {
  return a_options.IsShown(a_provider + "/Button/Mark/Check");
}
bool CanPress(const TestScreen& a_options, const std::string& a_provider) {
  return a_options.Find(a_provider + "/Button")->Get<Button>()->Interactive();
}

// Runs each start of the program in its own process, on one of several devices.
struct TwoDevicesTest : testing::Test {
  template <class Play>
  void On(const std::string& a_device, Play a_play) {
    InNewProcess([&] {
      SetDevice(a_device);
      TestClock clock;
      clock.SetUtc(now);
      Journey::StartClient();
      a_play();
      ServerActionManager& actions = ServerActionManager::Get();
      FrameLoop::SetPaused(true);
      const auto isAsked = [] {
        return PersistManager::Get().HandlingDataConflict;
      };  // changes are not sent while the player must choose between two towns
      TestGameServer::Frames(
          [&] { return !isAsked() && (!actions.WaitingActions().empty() || actions.IsWaitingOnBatch()); });
    });
  }
  // Starts the program on the new device and answers its questions. If a_town is empty, the program ends at the
  // question after the last answer.
  void StartAndAnswer(const std::vector<const char*>& a_answers, const std::string& a_town) const {
    InNewProcess([&] {
      SetDevice("new");
      TestClock clock;
      clock.SetUtc(now);
      Journey::LoadGame();
      for (const char* answer : a_answers) {
        TestGameServer::Frames([] { return !MainUICanvas::Instance() || !HasBox(); });
        TestGameServer::Pass(1);
        Journey::Seen<QorvPlatformMessageBox>().Press(answer);
        TestGameServer::Pass(1);
      }
      if (a_town.empty()) return void(BoxText());
      Journey::WaitForTown();
      EXPECT_EQ(Town(), Read(a_town));
      EXPECT_FALSE(HasBox());
    });
  }
  void SetDevice(const std::string& a_device) const {
    Folders::Set({.files = root + "/" + a_device,
                  .cache = root + "/" + a_device + "-cache",
                  .data = Folders::Data(),
                  .external = "",
                  .application = Folders::Application()});
    Device::Facts().deviceId = a_device;
  }
  static std::string Town() { return QorvUserManager::LocalPlayerHandleID(); }
  static int32_t Level() { return Journey::Game().PlayerTown->Data->XP->Level(); }
  void Write(const std::string& a_name, const std::string& a_text) const {
    Files::Replace(root + "/" + a_name, a_text);
  }
  std::string Read(const std::string& a_name) const { return Files::Read(root + "/" + a_name); }

  const DateTime now = Clock::Utc();
  LocalServer server{{.players = {"Trained"}}};
  const std::string root = Folders::Files();
};

struct LinkFaultsTest : Journey {
  // Creates another town, which is linked to Anna's accounts. Returns its contact id.
  std::string CreateOtherPlayer(const std::vector<std::string>& a_providers = {"GOOGLE"}) {
    const auto ask = [this](const std::string& a_call, const std::string& a_fields) {
      return Json::Parse(server.SendRequest("/mobile/rest/external/AuthService/" + a_call, a_fields));
    };
    const std::string other = ask("loginV2", "authenticator=ANONYMOUS&deviceId=other")["cid"].AsText().value_or("");
    for (const std::string& provider : a_providers) {
      ask("addAuthenticator", "cid=" + other + "&authenticator=" + provider +
                                  "&authenticatorCredentials=" + Listener::Encode(R"({"accountId":"anna|1"})"));
    }
    return other;
  }
  // Sends a batch as another device that plays this town. Returns false if the server refuses it.
  bool SendBatch(const std::string& a_cid, int32_t a_number) const {
    const std::string batch = R"({"m_actions":[],"m_batchNumber":)" + std::to_string(a_number) + "}";
    const std::string reply = server.SendRequest("/Game/ServerActionProcess/ProcessBatch",
                                                 "ContactID=" + a_cid + "&Batch=" + Listener::Encode(batch));
    return Json::Parse(reply)["status"].AsInt() == 0;
  }
};

}  // namespace

TEST_F(TwoDevicesTest, OffersChoiceIfLinkedAccountHasTown) {
  Files::Replace(Folders::Data() + "/CSRConfig.xml", "<Config><Enabled>true</Enabled></Config>");
  On("old", [&] {
    CSRCommandProcessor::ProcessCommand("SetLevel 3");
    EXPECT_EQ(Level(), 3);
    const TestScreen options = OpenLinks();
    Link(options, "GooglePlay", c_anna);
    EXPECT_TRUE(IsLinked(options, "GooglePlay"));
    Write("town", Town());
  });
  On("new", [&] {
    const std::string own = Town();
    EXPECT_NE(own, Read("town"));
    Journey::Game().PlayerTown->Data->TownName.clear();  // until the player has chosen a name
    OpenLinks().Press("GooglePlay/Button");
    Answer(c_anna);
    EXPECT_NE(BoxText().find("New Town is at level 1."), std::string::npos) << BoxText();
    EXPECT_NE(BoxText().find("at level 3"), std::string::npos) << BoxText();
    Answer(c_last);
    WaitForTown();
    EXPECT_EQ(Town(), own);
    EXPECT_LT(Level(), 3);

    if (!Journey::Seen<OptionsView>().IsOpen()) OpenLinks();
    const TestScreen options = Journey::Seen<OptionsView>();
    EXPECT_FALSE(IsLinked(options, "GooglePlay"));
    options.Press("GooglePlay/Button");
    Answer(c_anna);
    Answer(c_first);
    WaitForTown();
    EXPECT_EQ(Town(), Read("town"));
    EXPECT_EQ(Level(), 3);
    EXPECT_FALSE(Journey::Seen<OptionsView>().IsOpen());
  });
  On("new", [&] {
    EXPECT_EQ(Town(), Read("town"));
    EXPECT_EQ(Level(), 3);
    EXPECT_TRUE(IsLinked(OpenLinks(), "GooglePlay"));
  });
}

TEST_F(TwoDevicesTest, DropsOffersAndNoticesWhenTownChanges) {
  On("old", [&] {
    Link(OpenLinks(), "GooglePlay", c_anna);
    Write("town", Town());
  });
  On("new", [&] {
    const auto isOffered = [] { return DMOfferManager::Get().ContainsOffer("offer_founder"); };
    Journey::Wait([] { return !CatalogManager::Get().IsStoreStarted(); });
    server.StartOffer(Town(), "Founder", 3600);
    QSMarketingManager::Instance()->UpdateCatalog();
    Journey::Wait([&] { return !isOffered(); });
    const auto told = [&] { return server.Log("done AuthService/registerPushToken").size(); };
    const size_t before = told();
    ProgressNotificationManager::Get().AddEventProgress(5, 3, Enums::ActivitySource::PVP);
    OpenLinks().Press("GooglePlay/Button");
    Answer(c_anna);
    Answer(c_first);
    WaitForTown();
    EXPECT_EQ(Town(), Read("town"));
    EXPECT_FALSE(isOffered());
    EXPECT_FALSE(Catalog::Get().GetItem("offer_founder"));
    EXPECT_EQ(told(), before + 1);
    EXPECT_TRUE(ProgressNotificationManager::Get().QueuedEventData().empty());
  });
}

TEST_F(TwoDevicesTest, MovesTownByCodeOnce) {
  On("old", [&] {
    const TestScreen options = OpenLinks();
    Link(options, "GooglePlay", c_anna);
    Write("code", RequestCode(options));
    Write("town", Town());
  });
  On("new", [&] {
    EXPECT_NE(Town(), Read("town"));
    const TestScreen options = OpenLinks();
    Link(options, "GooglePlay", c_ben);
    EnterCode(options, Read("code"));
    TestGameServer::Pass(3);
    WaitForTown();
    EXPECT_EQ(Town(), Read("town"));
    EXPECT_FALSE(HasBox());
  });
  On("new", [&] {
    EXPECT_EQ(Town(), Read("town"));
    EnterCode(OpenLinks(), Read("code"));
    EXPECT_NE(BoxText().find("This code leads to no town"), std::string::npos) << BoxText();
    Answer(c_first);
    const TestScreen dialog = Journey::Seen<LinkAccountDialog>();
    dialog.Type("Code", "x");
    EXPECT_TRUE(dialog.Find("Link")->Get<Button>()->Interactive());
  });
}

// The other device had the same town before, and has linked the account to a new one.
TEST_F(TwoDevicesTest, KeepsTownIfOtherDeviceMovesAccount) {
  On("old", [&] {
    Link(OpenLinks(), "GooglePlay", c_cleo);
    Write("town", Town());
  });
  On("new", [&] {
    OpenLinks().Press("GooglePlay/Button");
    Answer(c_cleo);
    Answer(c_first);
    WaitForTown();
    EXPECT_EQ(Town(), Read("town"));
    OpenLinks().Press("GooglePlay/Button");
    Answer(c_first);  // unlink
    Answer(c_first);
    TestGameServer::Pass(10);
    WaitForTown();
    EXPECT_NE(Town(), Read("town"));
    if (!Journey::Seen<OptionsView>().IsOpen()) OpenLinks();
    const TestScreen options = Journey::Seen<OptionsView>();
    Link(options, "GooglePlay", c_cleo);
    EXPECT_TRUE(IsLinked(options, "GooglePlay"));
    Write("new town", Town());
  });
  for (int i = 0; i < 2; ++i) {
    On("old", [&] {
      EXPECT_EQ(Town(), Read("town"));
      EXPECT_FALSE(HasBox());
      EXPECT_FALSE(IsLinked(OpenLinks(), "GooglePlay"));
    });
  }
  On("new", [&] { EXPECT_EQ(Town(), Read("new town")); });
}

// The tablet's anonymous account leads to another town.
TEST_F(TwoDevicesTest, KeepsTownIfOneOfTwoAccountsIsUnlinked) {
  struct Case {
    std::string unlinked;
    std::string kept;
    const char* account;
  };
  for (const Case& links : {Case{"GooglePlay", "Facebook", c_anna}, Case{"Facebook", "GooglePlay", c_ben}}) {
    SCOPED_TRACE(links.unlinked);
    const std::string phone = "phone without " + links.unlinked;
    const std::string tablet = "tablet without " + links.unlinked;
    On(phone, [&] {
      const TestScreen options = OpenLinks();
      for (const std::string& provider : {links.unlinked, links.kept}) Link(options, provider, links.account);
      Write("town", Town());
    });
    On(tablet, [&] {
      OpenLinks().Press("GooglePlay/Button");
      for (const char* answer : {links.account, links.account, c_first}) Answer(answer);
      WaitForTown();
      EXPECT_EQ(Town(), Read("town"));
    });
    On(phone, [&] {
      const TestScreen options = OpenLinks();
      Unlink(options, links.unlinked);
      EXPECT_FALSE(IsLinked(options, links.unlinked));
    });
    On(tablet, [&] {
      EXPECT_EQ(Town(), Read("town"));
      EXPECT_FALSE(HasBox());
      const TestScreen options = OpenLinks();
      EXPECT_FALSE(IsLinked(options, links.unlinked));
      EXPECT_TRUE(IsLinked(options, links.kept));
    });
    On(phone, [&] {
      EXPECT_EQ(Town(), Read("town"));
      const TestScreen options = OpenLinks();
      Link(options, links.unlinked, links.account);
      EXPECT_FALSE(HasBox());
      EXPECT_TRUE(IsLinked(options, links.unlinked));
    });
    On(tablet, [&] { EXPECT_EQ(Town(), Read("town")); });
  }
}

// This device still shows the other account as linked.
TEST_F(TwoDevicesTest, KeepsTownIfBothAccountsAreUnlinkedOnDifferentDevices) {
  On("phone", [&] {
    const TestScreen options = OpenLinks();
    for (const char* provider : {"GooglePlay", "Facebook"}) Link(options, provider, c_anna);
    Write("town", Town());
  });
  On("phone", [&] {
    server.SendRequest("/mobile/rest/external/AuthService/removeAuthenticator",
                       "cid=" + LoginIDs::CID() + "&authenticator=FACEBOOK");
    const TestScreen options = OpenLinks();
    Unlink(options, "GooglePlay");
    WaitForTown();
    EXPECT_FALSE(HasBox()) << BoxText();
    EXPECT_EQ(Town(), Read("town"));
  });
  On("phone", [&] { EXPECT_EQ(Town(), Read("town")); });
}

// The player was warned that the town would be lost.
TEST_F(TwoDevicesTest, StartsNewTownIfOnlyAccountIsUnlinked) {
  On("phone", [&] {
    Link(OpenLinks(), "GooglePlay", c_anna);
    Write("town", Town());
  });
  On("tablet", [&] {
    OpenLinks().Press("GooglePlay/Button");
    Answer(c_anna);
    Answer(c_first);
    WaitForTown();
    EXPECT_EQ(Town(), Read("town"));
  });
  On("phone", [&] {
    Unlink(OpenLinks(), "GooglePlay");
    WaitForTown();
    EXPECT_NE(Town(), Read("town"));
    Write("phone's town", Town());
  });
  On("tablet", [&] {
    EXPECT_NE(Town(), Read("town"));
    EXPECT_NE(Town(), Read("phone's town"));
    EXPECT_FALSE(HasBox());
    EXPECT_TRUE(IsLinked(OpenLinks(), "GooglePlay"));
    Write("tablet's town", Town());
  });
  On("tablet", [&] { EXPECT_EQ(Town(), Read("tablet's town")); });
  On("phone", [&] { EXPECT_EQ(Town(), Read("phone's town")); });
}

TEST_F(TwoDevicesTest, KeepsTownIfOneOfTwoAccountsIsMoved) {
  On("phone", [&] {
    const TestScreen options = OpenLinks();
    for (const char* provider : {"GooglePlay", "Facebook"}) Link(options, provider, c_anna);
    Write("town", Town());
  });
  On("tablet", [&] {
    OpenLinks().Press("GooglePlay/Button");
    for (const char* answer : {c_anna, c_anna, c_first}) Answer(answer);
    WaitForTown();
    EXPECT_EQ(Town(), Read("town"));
  });
  On("phone", [&] { Unlink(OpenLinks(), "GooglePlay"); });
  On("other", [&] {
    Link(OpenLinks(), "GooglePlay", c_anna);
    EXPECT_FALSE(HasBox());
  });
  On("tablet", [&] {
    EXPECT_EQ(Town(), Read("town"));
    EXPECT_FALSE(HasBox());
  });
}

// Also applies if the player's own account belongs to another network, which would ask him to sign in again.
TEST_F(TwoDevicesTest, KeepsTownIfProgramEndsBeforeChoice) {
  On("old", [&] {
    Link(OpenLinks(), "GooglePlay", c_anna);
    Write("town", Town());
  });
  On("new", [&] {
    Write("own", Town());
    const TestScreen options = OpenLinks();
    Link(options, "Facebook", c_ben);
    EXPECT_TRUE(IsLinked(options, "Facebook"));
    Write("cid", Preferences::Get("CID", ""));
    options.Press("GooglePlay/Button");
    Answer(c_anna);
    EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
    EXPECT_EQ(Preferences::Get("Social", ""), "AP_ANON,AP_FACEBOOK");
    EXPECT_EQ(Preferences::Get("CID", ""), Read("cid"));
  });
  On("new", [&] {
    EXPECT_EQ(Town(), Read("own"));
    EXPECT_FALSE(HasBox());
    const TestScreen options = OpenLinks();
    EXPECT_TRUE(IsLinked(options, "Facebook"));
    EXPECT_FALSE(IsLinked(options, "GooglePlay"));
    options.Press("GooglePlay/Button");
    TestGameServer::Pass(5);
    if (BoxText().find("at level") == std::string::npos) Answer(c_anna);
    Answer(c_first);
    WaitForTown();
    EXPECT_EQ(Town(), Read("town"));
    EXPECT_EQ(Preferences::Get("DesktopAccount_FACEBOOK", ""), "");
  });
  On("new", [&] { EXPECT_EQ(Town(), Read("town")); });
}

// A network may end the player's session while he chooses between two towns.
TEST_F(TwoDevicesTest, AsksForSignedOutAccountAtNextStart) {
  On("old", [&] {
    const TestScreen options = OpenLinks();
    for (const std::string provider : {"GooglePlay", "Facebook"}) {
      Link(options, provider, c_anna);
      EXPECT_TRUE(IsLinked(options, provider));
    }
  });
  On("new", [&] {
    Write("own", Town());
    const TestScreen options = OpenLinks();
    Link(options, "Facebook", c_ben);
    options.Press("GooglePlay/Button");
    Answer(c_anna);
    EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
    EXPECT_EQ(Preferences::Get("Social", ""), "AP_ANON,AP_FACEBOOK");
    DesktopAccounts::SetSignedIn(AuthenProvider::AP_FACEBOOK, "");
  });
  StartAndAnswer({c_ben}, "own");
}

// The network has already switched to the new account by then.
TEST_F(TwoDevicesTest, KeepsTownUntilReplacementIsConfirmed) {
  On("old", [&] {
    Link(OpenLinks(), "Facebook", c_anna);
    Write("town", Town());
  });
  const auto replace = [] {
    const TestScreen options = OpenLinks();
    if (!IsLinked(options, "Facebook")) Link(options, "Facebook", c_ben);
    EXPECT_TRUE(IsLinked(options, "Facebook"));
    options.Press("Facebook/Button");
    Answer(c_second);
    Answer(c_first);
    Answer(c_anna);
    EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
  };
  On("new", [&] {
    Write("own", Town());
    replace();
  });
  On("new", [&] {
    EXPECT_EQ(Town(), Read("own"));
    EXPECT_FALSE(HasBox());
    replace();
    Answer(c_last);
    Answer(c_ben);  // signs in again
    WaitForTown();
    EXPECT_EQ(Town(), Read("own"));
    EXPECT_FALSE(HasBox());
  });
  On("new", [&] {
    EXPECT_EQ(Town(), Read("own"));
    replace();
    Answer(c_first);
    WaitForTown();
    EXPECT_EQ(Town(), Read("town"));
  });
  On("new", [&] { EXPECT_EQ(Town(), Read("town")); });
}

// The other town is linked to accounts of both networks.
TEST_F(TwoDevicesTest, KeepsOwnAccountSignedInDuringChoice) {
  On("old", [&] {
    const TestScreen options = OpenLinks();
    for (const char* provider : {"GooglePlay", "Facebook"}) Link(options, provider, c_anna);
    Write("town", Town());
  });
  const auto takeOver = [](const TestScreen& a_options) {
    a_options.Press("GooglePlay/Button");
    if (BoxText().find("at level") == std::string::npos) Answer(c_anna);
    EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
  };
  const auto account = [] { return DesktopAccounts::SignedIn(AuthenProvider::AP_FACEBOOK); };
  On("new", [&] {
    Write("own", Town());
    const TestScreen options = OpenLinks();
    Link(options, "Facebook", c_ben);
    for (const char* no : {c_last, c_close}) {
      takeOver(options);
      Answer(no);
      WaitForTown();
      EXPECT_FALSE(HasBox());
      EXPECT_EQ(Town(), Read("own"));
      if (!options.IsOpen()) OpenLinks();
      EXPECT_TRUE(IsLinked(options, "Facebook"));
      EXPECT_FALSE(IsLinked(options, "GooglePlay"));
    }
    takeOver(options);  // the program ends while the question is open
  });
  On("new", [&] {
    EXPECT_FALSE(HasBox());
    EXPECT_EQ(Town(), Read("own"));
    takeOver(OpenLinks());
    EXPECT_EQ(account(), "ben");
    Answer(c_first);
    WaitForTown();
    EXPECT_EQ(Town(), Read("town"));
    EXPECT_EQ(account(), "");
  });
}

TEST_F(TwoDevicesTest, KeepsTownIfReplacementIsCancelled) {
  const auto replace = [] {
    const TestScreen options = OpenLinks();
    EXPECT_TRUE(IsLinked(options, "Facebook"));
    options.Press("Facebook/Button");
    Answer(c_second);
    Answer(c_first);
    EXPECT_NE(BoxText(), "");
    return options;
  };
  On("new", [&] {
    Write("town", Town());
    Link(OpenLinks(), "Facebook", c_ben);
    SeenScreen::PressBack();
    TestGameServer::Pass(2);
    const TestScreen options = replace();
    Answer(c_close);
    TestGameServer::Pass(5);
    EXPECT_FALSE(HasBox());
    EXPECT_TRUE(IsLinked(options, "Facebook"));
    SeenScreen::PressBack();
    TestGameServer::Pass(2);
    replace();  // the program ends while the question is open
  });
  On("new", [&] {
    EXPECT_EQ(Town(), Read("town"));
    EXPECT_FALSE(HasBox());
    const TestScreen options = replace();
    server.Disturb({.call = "replaceAuthenticator", .what = Fault::Text, .text = R"({"status":5})"});
    Answer(c_anna);
    Answer(c_close);  // does not sign in with the previous account
    Answer(c_first);  // closes the error message
    EXPECT_FALSE(IsLinked(options, "Facebook"));
    EXPECT_EQ(options.Text("Facebook/Words/State"), "Finds your friends");
  });
  On("new", [&] {
    EXPECT_EQ(Town(), Read("town"));
    EXPECT_FALSE(HasBox());
  });
}

// No other account leads to the player's town, so the next start must repeat the question.
TEST_F(TwoDevicesTest, RepeatsChoiceAtNextStartForOnlyAccount) {
  for (const std::string device : {"annas", "bens"}) {
    On(device, [&] {
      Link(OpenLinks(), "Facebook", device == "annas" ? c_anna : c_ben);
      Write("town of " + device, Town());
    });
  }
  const auto replace = [] {
    if (!Journey::Seen<OptionsView>().IsOpen()) OpenLinks();
    Journey::Seen<OptionsView>().Press("Facebook/Button");
    Answer(c_second);
    Answer(c_first);
    Answer(c_anna);
    EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
  };
  On("new", [&] {
    OpenLinks().Press("Facebook/Button");
    Answer(c_ben);
    Answer(c_first);
    WaitForTown();
    EXPECT_EQ(Town(), Read("town of bens"));
    EXPECT_EQ(Preferences::Get("Social", ""), "AP_FACEBOOK");
    OpenLinks().Press("Facebook/Button");
    Answer(c_second);
    Answer(c_first);
    Answer(c_close);  // keeps the account
    TestGameServer::Pass(5);
    EXPECT_EQ(Preferences::Get("SocialUndecided", ""), "");
    replace();
  });
  const auto replaceAgain = [&] {
    On("new", [&] {
      EXPECT_EQ(Town(), Read("town of bens"));
      EXPECT_FALSE(HasBox());
      replace();
    });
  };
  StartAndAnswer({c_last, c_ben}, "town of bens");
  replaceAgain();
  StartAndAnswer({c_last}, "");
  StartAndAnswer({c_last, c_ben}, "town of bens");
  replaceAgain();
  StartAndAnswer({c_last, c_close, c_last, c_ben}, "town of bens");  // closing the sign-in repeats the choice
  replaceAgain();
  StartAndAnswer({c_last, c_close, c_first}, "town of annas");
  StartAndAnswer({}, "town of annas");
}

// The other town is also linked to an account of a network at which nobody is signed in on this device.
TEST_F(TwoDevicesTest, OffersChoiceIfProgramEndedDuringSignIn) {
  On("bens", [&] {
    Link(OpenLinks(), "Facebook", c_ben);
    Write("own", Town());
  });
  On("annas", [] {
    const TestScreen options = OpenLinks();
    for (const char* provider : {"GooglePlay", "Facebook"}) Link(options, provider, c_anna);
  });
  On("new", [&] {
    Link(OpenLinks(), "Facebook", c_ben);
    Answer(c_first);
    WaitForTown();
    EXPECT_EQ(Town(), Read("own"));
    OpenLinks().Press("Facebook/Button");
    Answer(c_second);
    Answer(c_first);
    Answer(c_anna);
    EXPECT_NE(BoxText().find("want to sign in"), std::string::npos) << BoxText();
  });
  StartAndAnswer({c_last, c_ben}, "own");
}

// The network has ended the session of the player's own account, and he signs in with a third one there.
TEST_F(TwoDevicesTest, RepeatsChoiceAtNextStartForThirdAccount) {
  On("old", [] {
    OpenLinks().Press("Facebook/Button");
    Answer(c_anna);
    TestGameServer::Pass(5);
  });
  On("new", [&] {
    Write("own", Town());
    const TestScreen options = OpenLinks();
    options.Press("GooglePlay/Button");
    Answer(c_ben);
    TestGameServer::Pass(5);
    options.Press("Facebook/Button");
    Answer(c_anna);
    EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
    DesktopAccounts::SetSignedIn(AuthenProvider::AP_GOOGLE_PLAY, "");
    Answer(c_last);
    Answer(c_cleo);
    EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
  });
  InNewProcess([&] {
    SetDevice("new");
    TestClock clock;
    clock.SetUtc(now);
    Journey::LoadGame();
    Network::SetKind(NetworkKind::None);
    TestGameServer::Pass(8);
    Network::SetKind(NetworkKind::Local);
    Journey::WaitForTown();
    EXPECT_EQ(Town(), Read("own"));
    EXPECT_FALSE(HasBox());
  });
  StartAndAnswer({c_last, c_ben}, "own");
  StartAndAnswer({}, "own");
}

// The phone and the tablet share a town. The tablet then enters the code of a friend's town.
TEST_F(TwoDevicesTest, MovesOnlyCallingDeviceByCode) {
  On("phone", [&] {
    Link(OpenLinks(), "GooglePlay", c_anna);
    Write("town", Town());
  });
  for (const std::string tablet :
       {"tablet linked by code", "tablet linked by Google Play", "tablet without connection"}) {
    SCOPED_TRACE(tablet);
    On("friend", [&] {
      const TestScreen options = OpenLinks();
      if (!IsLinked(options, "GooglePlay")) Link(options, "GooglePlay", c_cleo);
      Write("friend's code", RequestCode(options));
      Write("friend's town", Town());
    });
    On("phone", [&] { Write("code", RequestCode(OpenLinks())); });
    On(tablet, [&] {
      const TestScreen options = OpenLinks();
      if (tablet.ends_with("code")) {
        Link(options, "GooglePlay", c_ben);
        EnterCode(options, Read("code"));
        TestGameServer::Pass(3);
      } else {
        options.Press("GooglePlay/Button");
        for (const char* answer : {c_anna, c_first}) Answer(answer);
      }
      WaitForTown();
      EXPECT_EQ(Town(), Read("town"));
    });
    On(tablet, [&] {
      EXPECT_EQ(Town(), Read("town"));
      // The phone signs in while the tablet is running.
      server.SendRequest("/mobile/rest/external/AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=phone");
      const bool isConnected = !tablet.ends_with("connection");
      if (!isConnected) server.Disturb({.call = "loginV2", .what = Fault::Text, .text = R"({"status":5})"});
      EnterCode(OpenLinks(), Read("friend's code"));
      if (!isConnected) return void(BoxText());  // the program ends before the login
      Answer(c_close);                           // does not sign in with the friend's account
      WaitForTown();
      EXPECT_EQ(Town(), Read("friend's town"));
      EXPECT_FALSE(HasBox());
      EXPECT_FALSE(IsLinked(OpenLinks(), "GooglePlay"));
    });
    On("phone", [&] {
      EXPECT_EQ(Town(), Read("town"));
      EXPECT_TRUE(IsLinked(OpenLinks(), "GooglePlay"));
    });
    On(tablet, [&] {
      EXPECT_EQ(Town(), Read("friend's town"));
      EXPECT_FALSE(HasBox());
    });
  }
}

// Whether or not the player enters the code again.
TEST_F(TwoDevicesTest, MovesTownByCodeAfterLostResponse) {
  for (const std::string device : {"patient", "hasty"}) {
    On("old", [&] {
      const TestScreen options = OpenLinks();
      if (!IsLinked(options, "GooglePlay")) Link(options, "GooglePlay", c_anna);
      Write("code", RequestCode(options));
      Write("town", Town());
    });
    On(device, [&] {
      const TestScreen options = OpenLinks();
      for (const char* provider : {"GooglePlay", "Facebook"}) {
        Link(options, provider, device == "hasty" ? c_ben : c_cleo);
      }
      server.Disturb({.call = "createAccountLink", .what = Fault::LoseResponse});
      EnterCode(options, Read("code"));
      EXPECT_NE(BoxText().find("No answer came"), std::string::npos) << BoxText();
      Answer(c_first);
      if (device == "hasty") return;
      Journey::Seen<LinkAccountDialog>().Press("Link");
      TestGameServer::Pass(3);
      WaitForTown();
      EXPECT_EQ(Town(), Read("town"));
      EXPECT_FALSE(HasBox());
    });
    On(device, [&] {
      EXPECT_EQ(Town(), Read("town")) << device;
      EXPECT_FALSE(HasBox()) << device;
      EXPECT_TRUE(IsLinked(OpenLinks(), "Facebook")) << device;
    });
  }
}

TEST_F(LinkFaultsTest, ReportsFailedLinks) {
  const TestScreen options = OpenLinks();
  for (const Fault& fault : {Fault{.call = "addAuthenticator", .what = Fault::Ignore},
                             Fault{.call = "addAuthenticator", .what = Fault::Text, .text = R"({"status":5})"}}) {
    server.Disturb(fault);
    TestGameServer::SetSilent("addAuthenticator", fault.what == Fault::Ignore);
    options.Press("GooglePlay/Button");
    Answer(c_anna);
    EXPECT_NE(BoxText(), "");
    Answer(c_first);
    EXPECT_FALSE(HasBox());
    EXPECT_FALSE(IsLinked(options, "GooglePlay"));
    EXPECT_TRUE(CanPress(options, "GooglePlay"));
  }
  Link(options, "GooglePlay", c_anna);
  EXPECT_TRUE(IsLinked(options, "GooglePlay"));
}

// The answers that unlink the account appear where the player has tapped.
TEST_F(LinkFaultsTest, KeepsTownIfProviderIsTappedRepeatedly) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  const TestScreen options = OpenLinks();
  Link(options, "Facebook", c_anna);
  for (int i = 0; i < 3; ++i) {
    TapPixel({640, 280});
    TestGameServer::Pass(1);
    EXPECT_TRUE(HasBox());
  }
  WaitForTown();
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
  EXPECT_TRUE(IsLinked(options, "Facebook"));
}

TEST_F(LinkFaultsTest, KeepsTownIfTakeoverFails) {
  CreateOtherPlayer();
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  const TestScreen options = OpenLinks();
  server.Disturb({.call = "loginV2", .what = Fault::Text, .text = R"({"status":5})"});
  options.Press("GooglePlay/Button");
  Answer(c_anna);
  Answer(c_first);  // closes the error message
  WaitForTown();
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
  EXPECT_FALSE(IsLinked(options, "GooglePlay"));
  EXPECT_TRUE(CanPress(options, "GooglePlay"));

  // The back key closes the screen that waits for the response.
  server.Disturb({.call = "addAuthenticator", .what = Fault::Hold});
  TestGameServer::SetSilent("addAuthenticator", true);
  options.Press("GooglePlay/Button");
  Answer(c_anna);
  TestGame::PressBack();
  TestGameServer::Pass(1);
  EXPECT_TRUE(options.IsOpen());
  server.Release("addAuthenticator");
  TestGameServer::SetSilent("addAuthenticator", false);
  Answer(c_last);
  WaitForTown();
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
}

// The player's own town stays active behind the question.
TEST_F(LinkFaultsTest, SendsNothingToOtherTownBeforeChoice) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  const std::string other = CreateOtherPlayer();
  EXPECT_TRUE(SendBatch(other, 0));
  const TestScreen options = OpenLinks();
  options.Press("GooglePlay/Button");
  Answer(c_anna);
  EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
  const auto action = New<CommitTownNameAction>();
  action->m_name = "Lost";
  ServerActionManager::SendAction(action);
  ServerActionManager::PushActionsToVTSImmediately();
  const char* call = "QorvStoreAPI/RequestTokenStoreData";
  const size_t before = server.Log(std::string("done ") + call).size();
  bool hasFailed = false;
  ServerActionManager::SendVTSRequest(call, {}, nullptr, {.onFail = [&hasFailed] { hasFailed = true; }});
  TestGameServer::Pass(5);
  EXPECT_TRUE(hasFailed);
  EXPECT_EQ(server.Log(std::string("done ") + call).size(), before);
  EXPECT_TRUE(SendBatch(other, 1));
  Answer(c_first);
  WaitForTown();
  EXPECT_NE(QorvUserManager::LocalPlayerHandleID(), own);
  EXPECT_NE(Journey::Game().PlayerTown->Data->TownName, "Lost");
}

TEST_F(LinkFaultsTest, SendsChangesOfNewTownAfterLateReset) {
  const std::string other = CreateOtherPlayer();
  EXPECT_TRUE(SendBatch(other, 0));
  OpenLinks().Press("GooglePlay/Button");
  Answer(c_anna);
  EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
  const char* reset = "ResetBatchCounter";
  server.Disturb({.call = reset, .what = Fault::HoldRequest});
  TestGameServer::SetSilent(reset, true);
  Answer(c_first);
  WaitForTown();
  const auto action = New<CommitTownNameAction>();
  action->m_name = "Kept";
  ServerActionManager::SendAction(action);
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Pass(5);
  server.Release(reset);
  TestGameServer::SetSilent(reset, false);
  TestGameServer::Pass(5);
  EXPECT_EQ(server.Record(QorvUserManager::LocalPlayerHandleID())["Town"]["TownName"].AsText(), "Kept");
  EXPECT_FALSE(HasBox());
}

TEST_F(LinkFaultsTest, KeepsChangesMadeDuringChoice) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  CreateOtherPlayer();
  OpenLinks().Press("GooglePlay/Button");
  Answer(c_anna);
  EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
  const auto action = New<CommitTownNameAction>();
  action->m_name = "Kept";
  ServerActionManager::SendAction(action);
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Pass(5);
  Answer(c_last);
  WaitForTown();
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
  EXPECT_EQ(Journey::Game().PlayerTown->Data->TownName, "Kept");
  EXPECT_FALSE(HasBox());
}

TEST_F(LinkFaultsTest, OffersRetryIfReturnToTownFails) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  CreateOtherPlayer();
  const TestScreen options = OpenLinks();
  Link(options, "Facebook", c_ben);
  options.Press("GooglePlay/Button");
  Answer(c_anna);
  EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
  server.Disturb({.call = "loginV2", .what = Fault::Text, .times = 2, .text = R"({"status":5})"});
  Answer(c_last);
  for (int i = 0; i < 2; ++i) {
    EXPECT_NE(BoxText().find("The server doesn't answer"), std::string::npos) << BoxText();
    Answer(c_first);
  }
  WaitForTown();
  EXPECT_FALSE(HasBox());
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
  EXPECT_TRUE(IsLinked(options, "Facebook"));
}

// The network has ended the session of the player's own account, and he signs in with another one there.
TEST_F(LinkFaultsTest, AsksForOwnAccountIfAnotherSignedInDuringLogin) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  CreateOtherPlayer({"GOOGLE", "FACEBOOK"});
  const TestScreen options = OpenLinks();
  Link(options, "Facebook", c_ben);
  DesktopAccounts::SetSignedIn(AuthenProvider::AP_FACEBOOK, "");
  options.Press("GooglePlay/Button");
  Answer(c_anna);
  Answer(c_cleo);
  EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
  Answer(c_last);
  Answer(c_cleo);  // begins a third town
  EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
  Answer(c_last);
  Answer(c_ben);
  WaitForTown();
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
  EXPECT_EQ(DesktopAccounts::SignedIn(AuthenProvider::AP_GOOGLE_PLAY), "");
}

// The device's anonymous account still leads to the first town.
TEST_F(LinkFaultsTest, ForgetsAnonymousAccountInThirdTown) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  CreateOtherPlayer();
  const TestScreen options = OpenLinks();
  Link(options, "Facebook", c_ben);
  options.Press("GooglePlay/Button");
  Answer(c_anna);
  DesktopAccounts::SetSignedIn(AuthenProvider::AP_FACEBOOK, "");
  Answer(c_last);
  Answer(c_cleo);
  Answer(c_first);
  WaitForTown();
  EXPECT_NE(QorvUserManager::LocalPlayerHandleID(), own);
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_FACEBOOK");
}

// The network has ended the session of the player's own account.
TEST_F(LinkFaultsTest, RepeatsChoiceIfSignInIsClosed) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  CreateOtherPlayer();
  const TestScreen options = OpenLinks();
  Link(options, "Facebook", c_ben);
  options.Press("GooglePlay/Button");
  Answer(c_anna);
  DesktopAccounts::SetSignedIn(AuthenProvider::AP_FACEBOOK, "");
  for (int i = 0; i < 2; ++i) {
    EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
    Answer(c_last);
    Answer(c_close);
  }
  EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
  Answer(c_first);
  WaitForTown();
  EXPECT_FALSE(HasBox());
  EXPECT_NE(QorvUserManager::LocalPlayerHandleID(), own);
  EXPECT_TRUE(Account::IsSettled());
  EXPECT_TRUE(IsLinked(OpenLinks(), "GooglePlay"));
}

// A reload is requested, for example, when a purchase completes.
TEST_F(LinkFaultsTest, DelaysReloadUntilChoice) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  CreateOtherPlayer();
  const TestScreen options = OpenLinks();
  options.Press("GooglePlay/Button");
  Answer(c_anna);
  EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
  QorvSimClient& client = QorvSimClient::Get();
  const Ref<PlayerData> shown = client.PlayerDataContainer;
  client.ReloadWhenIdle();
  TestGameServer::Pass(5);
  EXPECT_EQ(client.PlayerDataContainer, shown);
  Answer(c_last);
  WaitForTown();
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
  EXPECT_NE(client.PlayerDataContainer, shown);
  EXPECT_FALSE(HasBox());
}

// Actions that were not yet sent belong to the old town.
TEST_F(LinkFaultsTest, DropsUnsentActionsWhenStartingNewTown) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  const TestScreen options = OpenLinks();
  Link(options, "GooglePlay", c_anna);
  options.Press("GooglePlay/Button");
  Answer(c_first);  // unlink
  const auto action = New<CommitTownNameAction>();
  action->m_name = "Lost";
  ServerActionManager::SendAction(action);
  Answer(c_first);
  WaitForTown();
  TestGameServer::Pass(40);
  const std::string town = QorvUserManager::LocalPlayerHandleID();
  EXPECT_NE(town, own);
  EXPECT_FALSE(HasBox());
  const std::string seen = server.SendRequest("/Game/PlayerDataStore/GetPlayerTownInfo", "a_playerHandleID=" + town);
  EXPECT_EQ(seen.find("Lost"), std::string::npos) << seen;
}

TEST_F(LinkFaultsTest, RestoresTownAfterChoosingItOffline) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  CreateOtherPlayer();
  const TestScreen options = OpenLinks();
  options.Press("GooglePlay/Button");
  Answer(c_anna);
  EXPECT_NE(BoxText().find("at level"), std::string::npos) << BoxText();
  Network::SetKind(NetworkKind::None);
  TestGameServer::Pass(8);
  Answer(c_last);
  Answer(c_first);  // retries; still offline
  BoxText();
  Network::SetKind(NetworkKind::Local);
  TestGameServer::Pass(8);
  Answer(c_first);
  WaitForTown();
  EXPECT_FALSE(HasBox());
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
}

// The account stays linked until the new town exists.
TEST_F(LinkFaultsTest, KeepsTownIfNewGameIsRefused) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  const TestScreen options = OpenLinks();
  Link(options, "GooglePlay", c_anna);
  for (const char* reply : {R"({"status":5})", R"({"status":1033})"}) {
    server.Disturb({.call = "loginV2", .what = Fault::Text, .text = reply});
    options.Press("GooglePlay/Button");
    Answer(c_second);  // start a new game
    Answer(c_first);
    BoxText();
    TestGameServer::Pass(10);
    EXPECT_EQ(MainUICanvas::Instance()->Owner().GetAllInChildren<QorvPlatformMessageBox>().size(), 1u) << reply;
    EXPECT_EQ(Preferences::Get("Social", ""), "AP_ANON,AP_GOOGLE_PLAY");
    EXPECT_EQ(Preferences::Get("DesktopAccount_GOOGLE", ""), "anna");
    Answer(c_first);
    WaitForTown();
    EXPECT_FALSE(HasBox());
    EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
    EXPECT_TRUE(IsLinked(options, "GooglePlay"));
    EXPECT_TRUE(CanPress(options, "GooglePlay"));
  }
}

TEST_F(LinkFaultsTest, RecoversIfNewGameAndSignInFail) {
  const TestScreen options = OpenLinks();
  Link(options, "GooglePlay", c_anna);
  server.Disturb({.call = "loginV2", .what = Fault::Text, .times = 2, .text = R"({"status":5})"});
  options.Press("GooglePlay/Button");
  Answer(c_second);  // start a new game
  Answer(c_first);
  BoxText();
  TestGameServer::Pass(10);
  Answer(c_first);
  WaitForTown();
  EXPECT_FALSE(HasBox());
  EXPECT_FALSE(ServerActionManager::AuthenticationPending);
  const size_t before = server.Log("done ServerActionProcess/ProcessBatch").size();
  PlayerData::Current()->Info->SetNewspaperLastSeen(Clock::Utc());
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Pass(5);
  EXPECT_GT(server.Log("done ServerActionProcess/ProcessBatch").size(), before);
  EXPECT_FALSE(QorvUserManager::LocalPlayerHandleID().empty());
}

// The town is reloaded, as after a long suspension, which closes the screen that handles the sign-in.
TEST_F(LinkFaultsTest, StaysInTownIfReloadedDuringSwitch) {
  struct Way {
    const char* awaited;
    const char* account;
    bool isNewGame;
  };
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  CreateOtherPlayer();  // linked to Anna's account
  for (const Way& way :
       {Way{"addAuthenticator", c_anna, false}, Way{"ProcessBatch", c_anna, false}, Way{"ProcessBatch", c_ben, true}}) {
    const TestScreen options = OpenLinks();
    if (way.isNewGame) Link(options, "GooglePlay", way.account);
    server.Disturb({.call = way.awaited, .what = Fault::Hold});
    TestGameServer::SetSilent(way.awaited, true);
    options.Press("GooglePlay/Button");
    Answer(way.isNewGame ? c_second : way.account);
    if (way.isNewGame) Answer(c_first);
    TestGameServer::Pass(1);
    QorvSimClient::Get().ReloadPlayerData(false, false, true);
    TestGameServer::Pass(12);
    EXPECT_FALSE(options.IsOpen());
    const DateTime now = Clock::Utc();
    PlayerData::Current()->Info->SetNewspaperLastSeen(now);
    server.Release(way.awaited);
    TestGameServer::SetSilent(way.awaited, false);
    TestGameServer::Pass(40);
    EXPECT_FALSE(HasBox());
    EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
    EXPECT_EQ(IsLinked(OpenLinks(), "GooglePlay"), way.isNewGame);
    const double seen = server.Record(own)["Info"]["m_newspaperLastSeenTime"].AsNumber().value_or(0);
    EXPECT_NEAR(seen, static_cast<double>(now.ToUnixMilliseconds()), 1000);
    SeenScreen::PressBack();
    TestGameServer::Pass(2);
  }
}

// A player who declines the question keeps his current face.
TEST_F(LinkFaultsTest, UsesProfilePictureOfLinkedNetwork) {
  const TestScreen options = OpenLinks();
  const auto shown = [&options] { return options.Find("Account/Face")->GetInChildren<TexturePicture>()->GetTexture(); };
  Link(options, "Facebook", c_anna);
  const auto choose = [&options](size_t a_face) {
    options.Press("Account/Face");
    TestGameServer::Pass(4);
    const TestScreen faces = Journey::Seen<PlayerAvatarSelectionView>();
    PlayerAvatarView& face = *faces.Top()->GetAllInChildren<PlayerAvatarView>().at(a_face);
    const Ref<Texture> picture = face.AvatarData()->CachedTexture();
    TestScreen(&face).Press("");
    faces.Press("Take");
    TestGameServer::Pass(4);
    return picture;
  };
  const Ref<Texture> own = choose(0);
  ASSERT_TRUE(own);
  EXPECT_EQ(QorvUserManager::LocalPlayerAvatarSprite()->Picture(), own);
  server.Disturb({.call = "setAvatarInfoV2", .what = Fault::Text, .text = R"({"status":213})"});
  choose(2);
  EXPECT_EQ(shown(), own);

  options.Press("Account/Rename");
  TestGameServer::Pass(2);
  const TestScreen namer = Journey::Seen<TownNamer>();
  namer.Type("Field", "Ada");
  namer.Press("Accept");
  TestGameServer::Pass(4);
  EXPECT_EQ(shown(), own);
  EXPECT_EQ(options.Text("Facebook/Words/State"), "Ada");
}

TEST_F(LinkFaultsTest, ForgetsUnlinkedAccountAtNextStart) {
  const TestScreen options = OpenLinks();
  Link(options, "GooglePlay", c_anna);
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_ANON,AP_GOOGLE_PLAY");
  server.Disturb({.call = "loginV2", .what = Fault::Code, .times = 2});
  options.Press("GooglePlay/Button");
  Answer(c_first);
  Answer(c_first);
  EXPECT_NE(BoxText().find("unlinked"), std::string::npos) << BoxText();
  TestGameServer::Pass(10);
  EXPECT_EQ(MainUICanvas::Instance()->Owner().GetAllInChildren<QorvPlatformMessageBox>().size(), 1u);
  EXPECT_EQ(Preferences::Get("Social", ""), "AP_ANON");
}

// The question of a desktop stays open while the game is paused.
TEST_F(LinkFaultsTest, LinksFacebookIfGameIsPausedDuringQuestion) {
  const TestScreen options = OpenLinks();
  options.Press("Facebook/Button");
  EXPECT_NE(BoxText(), "");
  for (const bool isPaused : {true, false}) FrameLoop::SetPaused(isPaused);
  TestGameServer::Pass(2);
  Answer(c_anna);
  TestGameServer::Pass(5);
  EXPECT_TRUE(IsLinked(options, "Facebook"));
}

TEST_F(LinkFaultsTest, StartsNewTownAfterLostResponse) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  const TestScreen options = OpenLinks();
  Link(options, "GooglePlay", c_anna);
  server.Disturb({.call = "loginV2", .what = Fault::LoseResponse});
  options.Press("GooglePlay/Button");
  Answer(c_first);
  Answer(c_first);
  TestGameServer::Pass(10);
  WaitForTown();
  EXPECT_NE(QorvUserManager::LocalPlayerHandleID(), own);
  EXPECT_FALSE(HasBox());
}

// Google Play offers a new town, Facebook another account.
TEST_F(LinkFaultsTest, ReplacesAndUnlinksAccount) {
  const TestScreen options = OpenLinks();
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  Link(options, "Facebook", c_anna);
  EXPECT_TRUE(IsLinked(options, "Facebook"));
  options.Press("Facebook/Button");
  Answer(c_second);  // replace the account
  Answer(c_second);  // cancel
  EXPECT_TRUE(CanPress(options, "Facebook"));
  options.Press("Facebook/Button");
  Answer(c_second);
  Answer(c_first);
  Answer(c_ben);
  TestGameServer::Pass(5);
  EXPECT_TRUE(IsLinked(options, "Facebook"));
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);

  Link(options, "GooglePlay", c_anna);
  options.Press("GooglePlay/Button");
  Answer(c_first);  // unlink
  Answer(c_first);
  TestGameServer::Pass(8);
  EXPECT_FALSE(IsLinked(options, "GooglePlay"));
  EXPECT_TRUE(IsLinked(options, "Facebook"));
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), own);
}

}  // namespace qorv
