// Starts the game of a new player at a given step of his first session. The program plays up to there at high speed,
// then hands over to the developer.
#include <chrono>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <optional>
#include <span>
#include <sstream>
#include <string>

#include "assets/AssetFactory.h"
#include "client/start/QorvSimClient.h"
#include "driver/TestClock.h"
#include "driver/TestFolders.h"
#include "driver/game/TutorialPlayer.h"
#include "driver/screens/ContactSheet.h"
#include "driver/servers/LocalServer.h"
#include "driver/servers/TestGameServer.h"
#include "engine/content/Content.h"
#include "engine/device/Network.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/sound/SoundDevice.h"
#include "engine/window/Window.h"
#include "foundation/files/Files.h"
#include "foundation/json/Json.h"
#include "foundation/types/Types.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {

namespace {

// tools/show prints this text from the source file, because the program may not be built yet. Each line must be a
// string of its own, without quotation marks in it.
constexpr const char* c_help =
    "Usage: tools/show TUTORIAL[/STEP...] [options]\n"
    "  TUTORIAL         file of content/resources/Tutorials, such as Boots, to start there; or a step, such as\n"
    "                   Boots/Choice/Who. The name Tutorials plays all of them, takes a picture of each step and\n"
    "                   prints its time\n"
    "  --losses N       lose the first N fights without help, to reach steps that follow a defeat (default: 0)\n"
    "  --size WxH       size of the display (default: 1136x640)\n"
    "  --long yes       make all texts half as long again\n"
    "  --after SECONDS  wait before the picture (default: 1)\n"
    "  --picture FILE   save a PNG picture instead of opening a window\n"
    "  --content DIR    content folder (default: content)\n";

struct Options {
  std::string tutorial;
  std::string steps;
  std::string picture;
  std::string content = "content";
  int losses = 0;
  int width = 1136;
  int height = 640;
  float after = 1;
  bool hasLongTexts = false;

  bool ShowsAll() const { return tutorial == "Tutorials"; }
};

bool ParseOption(const std::string& a_name, const std::string& a_value, Options& a_options) {
  if (a_name == "--picture") return a_options.picture = a_value, true;
  if (a_name == "--content") return a_options.content = a_value, true;
  if (a_name == "--long") return a_options.hasLongTexts = a_value == "yes", true;
  if (a_name == "--after") return std::sscanf(a_value.c_str(), "%f", &a_options.after) == 1;
  if (a_name == "--losses") return std::sscanf(a_value.c_str(), "%d", &a_options.losses) == 1;
  return a_name == "--size" && std::sscanf(a_value.c_str(), "%dx%d", &a_options.width, &a_options.height) == 2 &&
         std::min(a_options.width, a_options.height) > 0;
}

// Advances manually until SwitchToRealTime is called, then in real time.
class SessionClock final : public TestClock {
 public:
  void SwitchToRealTime() { m_since = Time::now(); }
  double Real() const override { return TestClock::Real() + Passed(); }
  DateTime Utc() const override { return TestClock::Utc() + TimeSpan::FromSeconds(Passed()); }
  void Pass(double a_seconds) override {
    if (!m_since) TestClock::Pass(a_seconds);
  }

 private:
  using Time = std::chrono::steady_clock;
  double Passed() const { return m_since ? std::chrono::duration<double>(Time::now() - *m_since).count() : 0; }

  std::optional<Time::time_point> m_since;
};

// Returns true if the place belongs to the tutorial and contains the names of the steps in this order.
bool IsAtStep(const std::string& a_place, const std::string& a_id, const std::string& a_steps) {
  if (!a_place.starts_with(a_id)) return false;
  size_t at = a_id.size();
  for (size_t begin = 0; begin < a_steps.size();) {
    const size_t end = std::min(a_steps.find('/', begin), a_steps.size());
    at = (a_place + "/").find("/" + a_steps.substr(begin, end - begin) + "/", at);
    if (at == a_place.npos) return false;
    ++at;
    begin = end + 1;
  }
  return true;
}

// Returns a copy of the client's content with longer texts.
std::string WithLongTexts(const std::string& a_content) {
  namespace fs = std::filesystem;
  const std::string folder = Folders::Cache() + "/long";
  const fs::path original = fs::absolute(a_content);
  fs::create_directories(folder);
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(original)) {
    const fs::path copy = folder / entry.path().lexically_relative(original);
    entry.is_directory() ? void(fs::create_directory(copy)) : fs::create_symlink(entry.path(), copy);
  }
  for (const fs::directory_entry& entry : fs::directory_iterator(folder + "/resources/Strings")) {
    std::istringstream lines(Files::Read(entry.path()));
    std::string all;
    for (std::string key, text; std::getline(lines, key) && std::getline(lines, text);) {
      std::string more = RemoveTags(text);
      more.resize(std::min(more.find(' ', more.size() / 2), more.size()));
      const bool isFilled =
          text.find_first_of("{$") != text.npos;  // the formula must not be repeated in the additional text
      all +=
          (all.empty() ? "" : "\n") + key + "\n" + text + (isFilled || text.find(' ') == text.npos ? "" : " " + more);
    }
    fs::remove(entry.path());
    Files::Replace(entry.path(), all);
  }
  return folder;
}

class TutorialSession {
 public:
  explicit TutorialSession(const Options& a_options)
      : m_options(a_options), m_server({.players = {"New"}, .content = a_options.content}) {
    m_clock.SetUtc(DateTime::FromUnixMilliseconds(1000 * static_cast<int64_t>(::time(nullptr))));
    m_player.fightsToLose = a_options.losses;
    Network::SetKind(NetworkKind::Local);
    Files::Replace(Folders::Data() + "/layers.json", Files::Read(a_options.content + "/data/layers.json"));
    Content::SetFolder(a_options.hasLongTexts ? WithLongTexts(a_options.content) : a_options.content);
    AssetFactory::Instance();
    Scenes::Load("MainMenu");
    TestGameServer::Frames([] { return !QorvSimClient::HasInstance() || !Current::Player(); });
    m_began = Clock::Game();
  }

  bool PlayTo(const std::string& a_id) {
    return Play([&](const std::string& a_place) { return IsAtStep(a_place, a_id, m_options.steps); });
  }
  // Takes a picture of each step once.
  void PlayAll(ContactSheet& a_sheet) {
    std::string last;
    Play([&](const std::string& a_place) {
      if (a_place.empty() || a_place == last) return false;
      last = a_place;
      TestGameServer::Pass(1);
      if (TutorialPlayer::CurrentStep() != a_place) return false;
      Window::SetDrawing(true);
      TestGameServer::Step(0);
      Window::SetDrawing(false);
      const int seconds = static_cast<int>(Clock::Game() - m_began);
      std::printf("%2d:%02d  %s\n", seconds / 60, seconds % 60, a_place.c_str());
      a_sheet.Add(Window::Screenshot());
      return false;
    });
  }
  void SwitchToRealTime() { m_clock.SwitchToRealTime(); }

 private:
  // Also advances the server's clock, by whole seconds.
  template <class Test>
  bool Play(Test a_isReached) {
    constexpr float c_longest = 40 * 60;
    constexpr int c_checks = 10;  // checks of `a_isReached` within each second
    const float end = Clock::Game() + c_longest;
    m_player.delay = 0;
    Window::SetDrawing(false);
    while (!TutorialManager::Instance()->HasCompletedFinalInitialTutorial() && Clock::Game() < end) {
      const float before = Clock::Game();
      for (int i = 0; i < c_checks || !LoadingScreen::IsHidden(); ++i) {
        TestGameServer::Step(0.1f);
        if (!a_isReached(TutorialPlayer::CurrentStep())) continue;
        Window::SetDrawing(true);
        return true;
      }
      m_player.Act();
      m_ahead += Clock::Game() - before;
      const auto seconds = static_cast<int32_t>(m_ahead);
      if (seconds > 0) m_server.Forward(seconds);
      m_ahead -= static_cast<float>(seconds);
    }
    return false;
  }

  const Options& m_options;
  LocalServer m_server;
  SessionClock m_clock;
  TutorialPlayer m_player;
  float m_ahead = 0;
  float m_began = 0;
};

int Run(const Options& a_options) {
  const std::string file = a_options.content + "/resources/Tutorials/" + a_options.tutorial + ".data";
  const std::string id =
      a_options.ShowsAll() ? "" : std::to_string(Json::Parse(Files::Read(file))["m_id"].AsInt().value_or(0));
  const TestFolders folders;
  Types::DescribeAll();
  Display::SetSize(a_options.width, a_options.height);
  std::string fault;
  if (!Window::Open(a_options.width, a_options.height, a_options.tutorial, !a_options.picture.empty(), fault)) {
    std::fprintf(stderr, "Cannot open a window: %s\n", fault.c_str());
    return 1;
  }
  TutorialSession session(a_options);
  bool isReached = true;
  if (a_options.ShowsAll()) {
    ContactSheet sheet;
    session.PlayAll(sheet);
    Files::Replace(a_options.picture, PictureFile::WritePng(sheet.Make()));
  } else {
    isReached = session.PlayTo(id);
    if (!isReached) std::fprintf(stderr, "The session did not reach this step. Try --losses 1.\n");
  }
  if (!a_options.picture.empty()) {
    if (!a_options.ShowsAll()) {
      TestGameServer::Pass(a_options.after);
      isReached &= Window::Screenshot(a_options.picture);
    }
    FrameLoop::Finish();
  } else {
    SoundDevice::Open();
    session.SwitchToRealTime();
    FrameLoop::Run();
  }
  return isReached ? 0 : 1;
}

int Main(std::span<const char* const> a_arguments) {
  Options options;
  if (!a_arguments.empty() && std::string_view(a_arguments.back()) == "--help") return std::fputs(c_help, stdout), 0;
  for (size_t i = 0; i < a_arguments.size(); ++i) {
    const std::string argument = a_arguments[i];
    if (!argument.starts_with("--") && options.tutorial.empty()) {
      const size_t slash = std::min(argument.find('/'), argument.size());
      options.tutorial = argument.substr(0, slash);
      if (slash < argument.size()) options.steps = argument.substr(slash + 1);
    } else if (i + 1 == a_arguments.size() || !ParseOption(argument, a_arguments[i + 1], options)) {
      std::fputs(c_help, stderr);
      return 2;
    } else {
      ++i;
    }
  }
  if (!options.tutorial.empty() && (!options.ShowsAll() || !options.picture.empty())) return Run(options);
  std::fputs(c_help, stderr);
  return 2;
}

}  // namespace

}  // namespace qorv

int main(int a_count, char** a_arguments) {
  return qorv::Main(std::span(a_arguments, static_cast<size_t>(a_count)).subspan(1));
}
