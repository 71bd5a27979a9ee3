// The start of the game with its own start-up screen, from a cold start to the main scene, using a test content server.
#include <gmock/gmock.h>

#include <filesystem>

#include "assets/patching/UnlockManager.h"
#include "assets/ports/StartupPort.h"
#include "assets/startup/MainPatchingCanvas.h"
#include "assets/startup/QORVUIPatching.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/storage/Preferences.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ports/MessageBoxPort.h"
#include "tests/support/LogLines.h"
#include "tests/support/NewProcess.h"
#include "tests/support/TestContentServer.h"

namespace qorv {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using Stage = UIPatching::Stage;

// The bundles that are part of the installed program. Lang.ab must stay first, with Global.txt as
// its first file, because SupportsRenamedLanguageFiles changes them by index.
TestContentServer::Release Shipped() {
  return {{.name = "Lang.ab",
           .files = {{"Strings/Global.txt", 0, "Hello\nHello"},
                     {"Strings/Patching.txt", 0, Files::Read("content/resources/Strings/Patching.txt")}},
           .includedInPlayer = true,
           .alwaysLoaded = true},
          {.name = "Lgn.ab", .includedInPlayer = true, .codes = {"UnlLogin"}},
          {.name = "PE.ab", .includedInPlayer = true, .codes = {"UnlPE"}},
          {.name = "Main.ab",
           .files = {{"Levels/MainMenu.scene", 0, "[]"}},
           .includedInPlayer = true,
           .codes = {"UnlMainGame"}}};
}

// Replaces the game's view of the privacy policy.
class TestPolicyView final : public Component, public IPrivacyPolicyView {
  QORV_TYPE(TestPolicyView, Component)
 public:
  TestPolicyView() = default;
  // Keeps the callback instead of showing anything, so that the test decides when the policy is
  // closed.
  void SetOnClose(std::function<void()> a_onClose) override { onClose = std::move(a_onClose); }
  std::function<void()> onClose;
};
QORV_DESCRIBE(TestPolicyView) {
  type.Implements<IPrivacyPolicyView>();
}

// Acts as the StartupPort itself, so a test steers the start by setting fields. It is separate
// from the gtest fixture because SecondStart needs one in another process and one in its own.
struct Startup : StartupPort {
  TestContentServer server;
  std::vector<std::string> told;     // patching events
  std::vector<std::string> prompts;  // "TYPE, stage for a retry"
  int finished = 0;

  // Results of the StartupPort.
  bool isConsentRequired = false;
  // Number of logins that fail before one succeeds. With 1, the first call throws and the second
  // returns.
  int failingLogins = 0;
  bool IsConsentRequired() override { return isConsentRequired; }
  void BeginLogin() override {
    if (failingLogins-- > 0) throw std::runtime_error("no account");
  }

  Startup() {
    UseContent();
    // The same bundles are installed and published under an empty release name. A test that gets
    // to r12 therefore shows that versions.txt was used.
    server.Ship(Shipped());
    server.Publish("", Shipped());
    TestContentServer::Release release = Shipped();
    // Extra.ab shares its unlock code with the installed Main.ab, so the start has to fetch it,
    // and Shared.ab comes along as its dependency. Event.ab and Feast.ab have codes of their own
    // and stay on the server until a test asks for them.
    release.push_back({.name = "Extra.ab", .size = 1'000'000, .needs = {"Shared.ab"}, .codes = {"UnlMainGame"}});
    release.push_back({.name = "Shared.ab", .size = 24'000});
    release.push_back({.name = "Event.ab", .codes = {"UnlEvent"}});
    release.push_back({.name = "Feast.ab", .codes = {"UnlFeast"}});
    server.Publish("r12", release);
    // The tests expect r12 to be chosen and stored under "1.8A", so the version must match
    // regardless of case and of the \r\n line ends.
    server.Put("/versions.txt", "1.7A r9\r\n1.8a r12\r\n");

    // Makes a handler that records an event as one line of text. The prefixes for progress and
    // errors end in a space because a file name follows them.
    const auto tell = [this](const char* a_what) {
      return [this, a_what](Object*, const PatchingStatus::PatchEventArgs& a) {
        told.push_back(a_what + a.m_patchingFile + " " + std::to_string(a.m_downloadKB) + " of " +
                       std::to_string(a.m_totalDownloadSizeKB) + " KB, " + std::to_string(a.m_progressPercent) + "%");
      };
    };
    PatchingStatus::PatchingStarted.Add(nullptr, tell("started"));
    PatchingStatus::PatchingProgress.Add(nullptr, tell("progress "));
    PatchingStatus::PatchingError.Add(nullptr, tell("error "));
    PatchingStatus::PatchingComplete.Add(nullptr, tell("complete"));
    PatchingStatus::PatchingPrompt.Add(nullptr, [this](Object*, const PatchingStatus::PatchPromptArgs& a) {
      prompts.push_back(a.m_promptType + ", " + a.m_retryStage);
    });
    UIPatching::OnPatchingFinished.Add(nullptr, [this] { ++finished; });
  }

  // Uses the program's content, but only its first scene. The main scene comes from the release.
  static std::string ContentFolder() { return Folders::Files() + "/content"; }
  static void UseContent() {
    const std::string folder = ContentFolder();
    // Skips the set-up if the folder exists, since creating the link twice would throw. The
    // resources are linked, but the scene is copied so that Author() can change it without
    // touching the program's content.
    if (!std::filesystem::exists(folder)) {
      Files::MakeFolders(folder + "/scenes");
      std::filesystem::create_directory_symlink(std::filesystem::absolute("content/resources"), folder + "/resources");
      Files::Replace(folder + "/scenes/PatchingScene.scene", Files::Read("content/scenes/PatchingScene.scene"));
      Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
    }
    Content::SetFolder(folder);
  }
  // Replaces a text in the .scene file of the patching scene.
  static void Author(const std::string& a_old, const std::string& a_new) {
    const std::string file = ContentFolder() + "/scenes/PatchingScene.scene";
    std::string scene = Files::Read(file);
    const size_t at = scene.find(a_old);
    // If the text is missing, this fails the test but leaves only Author(); the calling test runs
    // on with the unchanged scene. Just the first occurrence is replaced, and the change must be
    // made before the scene is loaded.
    ASSERT_NE(at, scene.npos);
    Files::Replace(file, scene.replace(at, a_old.size(), a_new));
  }

  // Looks the screen up anew on every call, because it goes away with its scene. Callers must
  // expect null while another scene is active.
  static UIPatching* Screen() {
    const std::vector<UIPatching*> screens = Scenes::All<UIPatching>();
    return screens.empty() ? nullptr : screens.front();
  }
  void Reach(Stage a_stage) {
    // The condition tells when to go on waiting. Comparing with < also ends the wait if the stage
    // was passed within a single frame.
    server.Frames([&] { return !Screen() || Screen()->CurrentStage() < a_stage; });
  }
  void PlayUntilMainMenu() {
    server.Frames([] { return Scenes::ActiveName() != "MainMenu"; });
    EXPECT_EQ(Scenes::ActiveName(), "MainMenu");
  }
  // Waits for the next message box and returns its message.
  std::string Question() {
    SceneObject* text = nullptr;
    // The assignment is intended: the wait goes on until the message exists, and text then keeps
    // the result. Without a box the function returns an empty string, which fails the HasSubstr
    // checks of the callers.
    server.Frames([&] { return !(text = Scenes::Find("MessageBox(Clone)/Window/Message")); });
    return text ? text->Get<Label>()->Text() : "";
  }
  void Press(const std::string& a_button) {
    SceneObject* button = Scenes::Find("MessageBox(Clone)/Window/Buttons/" + a_button);
    ASSERT_TRUE(button);
    button->Get<Button>()->Press();
    // Runs a frame so that the answer can take effect before the test looks at the stage or the
    // next box.
    FrameLoop::Step(0.02f);
  }
  // Must stay the last member: it is created after the fields that the port's methods use, and
  // destroyed before them.
  const StartupPort::Installation startupPort{*this};
};

struct StartupTest : testing::Test, Startup {};

TEST_F(StartupTest, DownloadsNewReleaseAndStartsGame) {
  Scenes::Load("PatchingScene");
  Reach(Stage::Load_PatchingExperience);
  // Lets both downloads end together. Progress must still be told file by file, with the
  // dependency first.
  server.EndTogether({"Shared.ab", "Extra.ab"});
  PlayUntilMainMenu();

  EXPECT_EQ(finished, 1);
  EXPECT_EQ(Preferences::Get("NextRootVersion", 0), 1);
  EXPECT_EQ(Preferences::Get("1.8A_RootVersion", 0), 1);
  EXPECT_EQ(Preferences::Get("RK_1.8A", ""), "r12");
  EXPECT_EQ(Preferences::Get("CinematicDone", 0), 1);
  // The order of the requests is left open. The installed bundles must not be requested.
  EXPECT_THAT(server.Asked(), UnorderedElementsAre("/r12/Root.ab", "/r12/Extra.ab", "/r12/Shared.ab"));
  const BundleManifest& bundles = *AssetFactoryPatcher::Instance()->Bundles();
  for (const char* name : {"Extra.ab", "Shared.ab"}) {
    EXPECT_TRUE(DownloadCache::Contains(name, 1));
    // The start stores the downloaded bundles in the cache but doesn't load them.
    EXPECT_FALSE(bundles.IsBundleLoaded(name));
  }
  // Sizes are in units of 1024 bytes, rounded up. 1,000,000 + 24,000 bytes are exactly 1000 KB;
  // Shared.ab alone is 23.4 KB, told as 24 KB and 2%.
  EXPECT_THAT(told, ElementsAre("started 0 of 1000 KB, 0%", "progress Shared.ab 24 of 1000 KB, 2%",
                                "progress Extra.ab 1000 of 1000 KB, 100%", "complete 1000 of 1000 KB, 100%"));
  EXPECT_THAT(prompts, IsEmpty());
}

TEST(SecondStart, DoesNotDownloadContentAgain) {
  // The first start runs in a process of its own, so the second one begins with fresh static state
  // and finds only what was stored.
  InNewProcess([] {
    Startup first;
    Scenes::Load("PatchingScene");
    first.PlayUntilMainMenu();
    FrameLoop::Finish();
  });
  Startup second;
  Scenes::Load("PatchingScene");
  second.PlayUntilMainMenu();
  EXPECT_THAT(second.server.Asked(), ElementsAre("/r12/Root.ab"));
  // The second start raises this counter from 1 to 2, while the version recorded for 1.8A stays at
  // 1 because the release is unchanged.
  EXPECT_EQ(Preferences::Get("NextRootVersion", 0), 2);
  EXPECT_EQ(Preferences::Get("1.8A_RootVersion", 0), 1);
}

TEST_F(StartupTest, SupportsRenamedLanguageFiles) {
  TestContentServer::Release release = Shipped();
  // The higher version makes the published Lang.ab differ from the installed one, so that its new
  // text is used.
  release[0].version = 2;
  release[0].files[0] = {"Strings/Global.v2.txt", 0, "Hello\nGood day"};
  // The manifest maps the usual path to the renamed file. Code that asks for "Global" must get the
  // text of Global.v2.txt without knowing the new name.
  release[0].files.push_back({"Strings/LocaleManifest.en-US.xml", 0,
                              R"(<Objects><Class Name="class LMList"><items><Class Name="class LMEntry">)"
                              "<ap>Strings/Global.txt</ap><nm>Global.v2.txt</nm></Class></items></Class></Objects>"});
  server.Publish("r12", release);
  Scenes::Load("PatchingScene");
  PlayUntilMainMenu();
  EXPECT_EQ(LocalizationText("Global", "Hello").Text(), "Good day");
}

TEST_F(StartupTest, DownloadsUnlockedContentDuringGame) {
  Scenes::Load("PatchingScene");
  PlayUntilMainMenu();
  // Drops the requests of the start, so that the check below sees just those made during the game.
  server.Forget();
  UnlockManager& manager = UnlockManager::Get();
  const std::vector<std::string> codes{"UnlEvent"};
  std::string heard;
  // Handlers of this event are dropped once they were called, so listen() is needed before each
  // check. If the first handler remained, the second check would add "is there;" twice.
  const auto listen = [&] {
    UnlockManager::OnPatchingFinished.Add(nullptr, [&](bool a_ran) { heard += a_ran ? "fetched;" : "is there;"; });
  };

  listen();
  EXPECT_TRUE(manager.CheckForPatchingUpdate(false, codes));
  FrameLoop::Step(0.02f);
  EXPECT_EQ(Scenes::ActiveName(), "PatchingScene");
  // Starts with None so that back() is valid in the first frame. After that, a stage is added when
  // it differs from the last one.
  std::vector<Stage> stages{Stage::None};
  server.Frames([&] {
    if (Screen() && Screen()->CurrentStage() != stages.back()) stages.push_back(Screen()->CurrentStage());
    return Scenes::ActiveName() != "MainMenu";
  });
  EXPECT_THAT(stages, ElementsAre(Stage::None, Stage::Check_Content, Stage::Verify_Content, Stage::GameInitialize,
                                  Stage::GameStart, Stage::EndStep));
  EXPECT_THAT(server.Asked(), ElementsAre("/r12/Event.ab"));
  EXPECT_EQ(heard, "fetched;");

  listen();
  // Nothing is missing now, so the call returns false and tells the handler before it returns; no
  // frame runs in between.
  EXPECT_FALSE(manager.CheckForPatchingUpdate(false, codes));
  EXPECT_EQ(heard, "fetched;is there;");
}

TEST_F(StartupTest, AllowsNewRequestFromFinishedCallback) {
  Scenes::Load("PatchingScene");
  PlayUntilMainMenu();
  UnlockManager& manager = UnlockManager::Get();
  const std::vector<std::string> event{"UnlEvent"}, feast{"UnlFeast"};
  // Asks for more content while the first request is still reporting its end. The new request must
  // not be lost when the manager cleans up after the old one.
  UnlockManager::OnPatchingFinished.Add(nullptr, [&](bool) { manager.CheckForPatchingUpdate(false, feast); });
  EXPECT_TRUE(manager.CheckForPatchingUpdate(false, event));
  // Counts three finished rounds: the start, the event content and the feast content.
  server.Frames([this] { return finished < 3; });
  PlayUntilMainMenu();
  EXPECT_TRUE(DownloadCache::Contains("Feast.ab", 1));
}

TEST_F(StartupTest, RetriesMissingFileAfterConfirmation) {
  server.Break("Extra.ab");
  Scenes::Load("PatchingScene");
  EXPECT_THAT(Question(), HasSubstr("doesn't have all"));
  EXPECT_THAT(prompts, ElementsAre("FILE_NOT_FOUND, Check_MainGame"));
  // Answering with "200 OK" makes the file available again before the retry.
  server.Break("Extra.ab", "200 OK");
  server.Forget();
  Press("OK");
  PlayUntilMainMenu();
  // The retry resumes at Check_MainGame and fetches just the file that failed, without Root.ab or
  // Shared.ab.
  EXPECT_THAT(server.Asked(), ElementsAre("/r12/Extra.ab"));
  EXPECT_EQ(prompts.size(), 1U);
}

TEST_F(StartupTest, UsesMobileDataOnlyAfterConfirmation) {
  Network::SetKind(NetworkKind::Carrier);
  Scenes::Load("PatchingScene");
  EXPECT_THAT(Question(), HasSubstr("mobile data"));
  Press("OK");  // the message appears again while there is no other network
  Question();
  EXPECT_THAT(server.Asked("Extra.ab"), IsEmpty());
  // In this box "No" goes on with mobile data, while "OK" checks the network again.
  Press("No");
  PlayUntilMainMenu();
  EXPECT_THAT(server.Asked("Extra.ab"), ElementsAre("/r12/Extra.ab"));
  EXPECT_THAT(prompts,
              ElementsAre("REACHABILITY_MOBILE_FULL, Check_MainGame", "REACHABILITY_MOBILE_FULL, Check_MainGame"));
}

// A newer version of the program is available.
struct OutdatedClientTest : StartupTest {
  // The list names just 1.9A, so the running 1.8A counts as outdated.
  OutdatedClientTest() {
    server.Configure("<ClientUpdateURL>https://update.example/qorv</ClientUpdateURL>");
    server.Put("/versions.txt", "1.9A");
  }
  // Makes the update optional by changing the scene's data, so it must be called before the scene
  // is loaded.
  static void LetDecline() {
    Author(R"("GAME_UPDATE_REQUIRED", "m_canDismiss": false)", R"("GAME_UPDATE_REQUIRED", "m_canDismiss": true)");
  }
};
const DeviceAction c_updatePage{DeviceAction::OpenLink, "https://update.example/qorv"};
const DeviceAction c_quit{DeviceAction::Quit, ""};

TEST_F(OutdatedClientTest, ContinuesWithoutOptionalUpdate) {
  LetDecline();
  Scenes::Load("PatchingScene");
  Question();
  EXPECT_THAT(prompts, ElementsAre("GAME_UPDATE_REQUIRED, Check_Login"));
  Press("No");
  EXPECT_EQ(Screen()->CurrentStage(), Stage::Check_Login);
  PlayUntilMainMenu();
  EXPECT_THAT(Device::Actions(), IsEmpty());
}

TEST_F(OutdatedClientTest, QuitsAfterOpeningUpdatePage) {
  LetDecline();
  Scenes::Load("PatchingScene");
  Question();
  Press("OK");
  // An optional update that is accepted opens the page and then quits. RequiresMandatoryUpdate
  // expects the page without quitting.
  EXPECT_THAT(Device::Actions(), ElementsAre(c_updatePage, c_quit));
}

TEST_F(OutdatedClientTest, RequiresMandatoryUpdate) {
  Scenes::Load("PatchingScene");
  // The box returns after each "OK", so the page is opened once per round and the start doesn't
  // get past this stage.
  for (int i = 0; i < 2; ++i) {
    Question();
    Press("OK");
  }
  for (int i = 0; i < 20; ++i) FrameLoop::Step(0.02f);
  EXPECT_THAT(Device::Actions(), ElementsAre(c_updatePage, c_updatePage));
  EXPECT_EQ(Screen()->CurrentStage(), Stage::CheckClientOutOfDate);
}

TEST_F(StartupTest, WaitsForConsentAndLogin) {
  LogLines log;
  // Puts the test view on the same object as the screen, and the next line points the screen's
  // reference to it.
  Author(R"({"type": "QORVUIPatching",)", R"({"type": "TestPolicyView"}, {"type": "QORVUIPatching",)");
  Author("#Screen/Policy/PrivacyPolicyView", "#Screen/TestPolicyView");
  isConsentRequired = true;
  failingLogins = 1;
  // The text after the marker is a notice that the player gets to see in a message box.
  server.Put("/qvncsi.txt", std::string(Reachability::c_marker) + "|Repairs at noon");
  Scenes::Load("PatchingScene");
  Reach(Stage::Confirm_PrivacyPolicy);
  // Several frames without a change of stage show that the start really waits for the consent.
  for (int i = 0; i < 20; ++i) FrameLoop::Step(0.02f);
  ASSERT_EQ(Screen()->CurrentStage(), Stage::Confirm_PrivacyPolicy);
  Screen()->Get<TestPolicyView>()->onClose();
  EXPECT_THAT(Question(), HasSubstr("Repairs at noon"));  // received when the connection was checked first
  Press("OK");
  EXPECT_THAT(Question(), HasSubstr("could not be signed in"));
  EXPECT_THAT(prompts, ElementsAre("FAILED_TO_VERIFY, Check_Login"));
  Press("OK");
  EXPECT_THAT(Question(), HasSubstr("Repairs at noon"));
  PlayUntilMainMenu();
  EXPECT_THAT(Question(), HasSubstr("Repairs at noon"));  // the player may not have read it yet
}

TEST_F(StartupTest, AsksToRetryWithoutConnection) {
  Network::SetKind(NetworkKind::None);
  Scenes::Load("PatchingScene");
  Question();
  EXPECT_THAT(prompts, ElementsAre("REACHABILITY_NO_CONNECTION, CheckClientOutOfDate"));
  Network::SetKind(NetworkKind::Local);
  Press("OK");
  PlayUntilMainMenu();
  EXPECT_EQ(prompts.size(), 1U);
  // The attempt without a network must not have reached the server, so the file was requested
  // once, by the retry.
  EXPECT_EQ(server.Asked("versions.txt").size(), 1U);
}

TEST_F(StartupTest, RetriesAutomaticallyIfPromptsAreDisabled) {
  // Author() can only replace, so the new setting is inserted by repeating the text that follows
  // it.
  Author(R"("m_statusTextInitializing")", R"("m_useMessagePrompts": false, "m_statusTextInitializing")");
  Network::SetKind(NetworkKind::None);
  Scenes::Load("PatchingScene");
  Reach(Stage::CheckClientOutOfDate);
  for (int i = 0; i < 30; ++i) FrameLoop::Step(0.02f);
  EXPECT_EQ(Screen()->CurrentStage(), Stage::CheckClientOutOfDate);
  Network::SetKind(NetworkKind::Local);
  PlayUntilMainMenu();
  EXPECT_THAT(prompts, IsEmpty());
}

TEST_F(StartupTest, RetriesMainSceneAfterLoadError) {
  LogLines log;
  const std::string file = Folders::Data() + "/Main.ab";
  // Keeps the bundle's bytes so that the file can be put back before the retry.
  const std::string bytes = Files::Read(file);
  Files::Delete(file);
  Scenes::Load("PatchingScene");
  EXPECT_THAT(Question(), HasSubstr("Something is wrong"));
  Files::Replace(file, bytes);
  Press("OK");
  PlayUntilMainMenu();
}

// Stores its boxes independently of the scene.
struct LastingBoxes : MessageBoxPort {
  std::vector<Box> boxes;
  void QorvOK(Box a_box) override { boxes.push_back(std::move(a_box)); }
};

TEST_F(StartupTest, IgnoresBoxClosedAfterScreenWasDestroyed) {
  LastingBoxes shown;
  const MessageBoxPort::Installation installed(shown);
  server.Break("Extra.ab");
  Scenes::Load("PatchingScene");
  server.Frames([&] { return shown.boxes.empty(); });
  Scenes::Load("Start");
  server.Frames([] { return Scenes::ActiveName() != "Start"; });
  FrameLoop::Step(0.02f);
  ASSERT_EQ(shown.boxes.size(), 1U);
  // There is nothing to check afterwards: the callback just has to return without using the
  // destroyed screen.
  shown.boxes[0].onOK();
}

TEST_F(StartupTest, ShowsMissingStorePageAboveRequiredUpdate) {
  LastingBoxes shown;
  const MessageBoxPort::Installation installed(shown);
  size_t boxesBelow = 0;
  Device::SetHasPlayer(true);
  Device::OnStorePageMissing.Add(nullptr, [&] { boxesBelow = shown.boxes.size(); });
  server.Put("/versions.txt", "1.9A");
  Scenes::Load("PatchingScene");
  server.Frames([&] { return shown.boxes.empty(); });
  // Copies the callback, because calling it adds a box, and the growing vector may move the one it
  // came from.
  const std::function<void()> confirm = shown.boxes.at(0).onOK;
  confirm();
  // The required update is shown again before the missing page is reported: the first box and its
  // repetition make 2, so a message about the page comes on top.
  EXPECT_EQ(boxesBelow, 2U);
}

struct DamagedProgramTest : StartupTest, testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(, DamagedProgramTest, testing::Values("Player_Root.ab", "ClientConfig.xml"));

TEST_P(DamagedProgramTest, ShowsErrorAndQuits) {
  LogLines log;
  Files::Delete(Folders::Data() + "/" + GetParam());
  Scenes::Load("PatchingScene");
  EXPECT_THAT(Question(), HasSubstr("Something is wrong"));
  // Damaged program files can't be fetched again, so "OK" quits here instead of retrying.
  Press("OK");
  EXPECT_THAT(Device::Actions(), ElementsAre(c_quit));
}

TEST(PatchingCanvas, MatchesHeightOnlyOnWideDisplays) {
  struct Case {
    int width, height;
    float match;
  };
  // A match of 1 follows the height, 0 the width. 2220 x 1080 has a ratio of 2.06, above the
  // reference's 1.78; 1024 x 768 has 1.33, and 1920 x 1080 equals the reference and still gives 0.
  for (const Case& display : {Case{2220, 1080, 1}, Case{1024, 768, 0}, Case{1920, 1080, 0}}) {
    Display::SetSize(display.width, display.height);
    SceneObject* canvas = SceneObject::New("Canvas");
    canvas->Add<Canvas>();
    canvas->Add<ScreenScale>()->SetReference({1920, 1080});
    // Must be added after ScreenScale. No frame runs before the check, so the match is set while
    // the component is added.
    canvas->Add<MainPatchingCanvas>();
    EXPECT_EQ(canvas->Get<ScreenScale>()->Match(), display.match) << display.width;
  }
}

}  // namespace
}  // namespace qorv
