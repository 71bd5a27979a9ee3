#include "tools/fingers/PlayCommands.h"

#include <algorithm>
#include <cstdio>
#include <sstream>

#include "client/start/QorvSimClient.h"
#include "console/CSRCommandProcessor.h"
#include "driver/game/Goods.h"
#include "driver/game/HomeState.h"
#include "driver/game/Records.h"
#include "driver/game/Tour.h"
#include "driver/game/TutorialPlayer.h"
#include "driver/screens/SeenScreen.h"
#include "driver/servers/TestGameServer.h"
#include "engine/device/Network.h"
#include "engine/screen/Input.h"
#include "engine/sound/SoundMixer.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/world/PvPData.h"
#include "tools/fingers/DisplayPrinter.h"
#include "tools/fingers/FrameRecorder.h"
#include "tools/fingers/GameSession.h"
#include "tools/fingers/SoundRecorder.h"
#include "tools/fingers/TouchInput.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

namespace {

// Reads the arguments of a command in order.
class Arguments {
 public:
  explicit Arguments(std::istringstream& a_line) : m_line(a_line) {}
  template <class T>
  T Next(T a_default) {
    T value;
    return m_line >> value ? value : a_default;
  }
  Vector2 Position() {
    const float x = Next(0.0f);
    return {x, Next(0.0f)};
  }
  std::string Text() {
    std::string text;
    std::getline(m_line >> std::ws, text);
    return text;
  }

 private:
  std::istringstream& m_line;
};

void WaitForLoading(GameSession& a_session, Arguments&) {
  constexpr int c_longest = 60;
  for (int i = 0; i < c_longest && !LoadingScreen::IsHidden(); ++i) a_session.Pass(1);
  a_session.Pass(2);
}

void AddSafe(GameSession&, Arguments& a_arguments) {
  const auto action = New<CSRAddSafeAction>();
  action->m_safeID = a_arguments.Next(0);
  const Ref<SafeTemplate> safe = SafeManager::Find(action->m_safeID);
  if (!safe) return void(std::printf("unknown safe %d\n", action->m_safeID));
  ServerActionManager::SendAction(action);
  const PlayerData& player = *Current::Player()->Data;
  player.Info->Locksmith->AddSafe(New<SafeData>(*safe, player.PvP->CurrentBandID()));
  if (TownHUDUI::Instance()) TownHUDUI::Instance()->RefreshLocksmith();
}

void StartEvent(GameSession& a_session, Arguments& a_arguments) {
  const std::string event = a_arguments.Next<std::string>("");
  const int32_t seconds = a_arguments.Next(0);
  a_session.Server().StartEvent(event, seconds, a_arguments.Next(0));
}

void SimulateFault(GameSession& a_session, Arguments& a_arguments) {
  const std::string call = a_arguments.Next<std::string>("");
  const std::string way = a_arguments.Next<std::string>("silent");
  Fault fault{.call = call, .times = a_arguments.Next(1000)};
  if (way == "refused") fault.what = Fault::Refuse, fault.code = 1, fault.text = "ActionBatchFail";
  if (way == "error") fault.what = Fault::Code;
  if (way == "html") fault.what = Fault::Text, fault.text = "<html>Please sign in to this network</html>";
  if (way == "lost") fault.what = Fault::LoseResponse;
  if (way == "late") fault.what = Fault::Delay, fault.seconds = 10;
  a_session.Server().Disturb(fault);
  // Otherwise, PassTime would wait for the response. Never reset: an earlier request without a response may still be
  // running, and PassTime would wait for it forever.
  if (fault.what == Fault::Ignore || fault.what == Fault::Delay) TestGameServer::SetSilent(call, true);
}

void SetNetwork(GameSession&, Arguments& a_arguments) {
  Network::SetKind(a_arguments.Next<std::string>("") == "off" ? NetworkKind::None : NetworkKind::Local);
}

void Fight(GameSession&, Arguments& a_arguments) {
  const float longest = a_arguments.Next(120.0f);
  const int32_t x = a_arguments.Next(14);
  TouchInput::Fight(longest, x, a_arguments.Next(3));
}

void Send(GameSession&, Arguments& a_arguments) {
  const size_t unit = a_arguments.Next<size_t>(0);
  const int32_t x = a_arguments.Next(0);
  TouchInput::Deploy(unit, x, a_arguments.Next(0));
}

void RecordSound(GameSession&, Arguments& a_arguments) {
  const std::string name = a_arguments.Text();
  SoundRecorder::Record(name.empty() ? "" : Folders::Application() + "/" + name);
}

void Look(GameSession&, Arguments& a_arguments) {
  const int32_t x = a_arguments.Next(0);
  TouchInput::ScrollTo(x, a_arguments.Next(0));
}

void TapTile(GameSession&, Arguments& a_arguments) {
  const int32_t x = a_arguments.Next(0);
  TouchInput::TapTile(x, a_arguments.Next(0));
}

void Film(GameSession&, Arguments& a_arguments) {
  const int32_t x = a_arguments.Next(0);
  const int32_t y = a_arguments.Next(0);
  const int32_t unit = a_arguments.Next(0);
  FrameRecorder::Begin(GridData::GridToWorldCoordinatesCentered(x, y).ToVector(), unit, a_arguments.Next(240));
}

void Size(GameSession& a_session, Arguments& a_arguments) {
  const int width = a_arguments.Next(1136);
  DisplayPrinter::OpenDisplay(width, a_arguments.Next(640));
  a_session.Pass(0.1f);
}

void Pass(GameSession& a_session, Arguments& a_arguments) {
  const float seconds = a_arguments.Next(1.0f);
  a_session.Pass(seconds, std::max(0.001f, a_arguments.Next(0.1f)));
}

void Tap(GameSession&, Arguments& a_arguments) {
  const Vector2 at = a_arguments.Position();
  TouchInput::Tap(at, a_arguments.Next(0.0f));
}

void Drag(GameSession&, Arguments& a_arguments) {
  const Vector2 from = a_arguments.Position();
  TouchInput::Drag(from, a_arguments.Position());
}

void Hold(GameSession&, Arguments& a_arguments) {
  const Vector2 from = a_arguments.Position();
  TouchInput::Hold(from, a_arguments.Position());
}

// Follows the running tutorials, as a new player would.
void FollowTutorial(GameSession& a_session, Arguments& a_arguments) {
  constexpr int c_longest = 600;
  static TutorialPlayer s_player;
  const std::string place = a_arguments.Text();
  std::string last;
  for (int i = 0; i < c_longest; ++i) {
    const std::string now = TutorialPlayer::CurrentStep();
    if (now != last) std::printf("%s\n", now.c_str());
    last = now;
    if (place.empty() ? i > 0 : now.find(place) != now.npos) return;
    s_player.Act();
    a_session.SyncClocks();
  }
}

void WriteRecord(GameSession& a_session, Arguments&) {
  const std::string file = Folders::Application() + "/record.json";
  Files::Replace(file, a_session.Server().Record(QorvUserManager::LocalPlayerHandleID()).ToText());
  std::printf("%s\n", file.c_str());
}

void PassTime(float a_seconds) {
  GameSession::Pass(a_seconds, std::min(a_seconds, 0.25f));
}
void Compare(GameSession& a_session, Arguments&) {
  if (!HomeState::SendActions(&PassTime))
    std::printf("requests are still running: %s\n", HomeState::PendingWork().c_str());
  const Json record = a_session.Server().Record(QorvUserManager::LocalPlayerHandleID());
  for (const std::string& fault : Records::Differences(record)) std::printf("%s\n", fault.c_str());
  const std::string seen = Goods::DifferencesOnScreen();
  if (!seen.empty()) std::printf("on the display: %s\n", seen.c_str());
}

void TapAtRandom(GameSession&, Arguments& a_arguments) {
  const uint32_t seed = a_arguments.Next(1u);
  TouchInput::TapAtRandom(seed, a_arguments.Next(100));
}

// Removes the marks of viewed upgrades, which are also lost at each start, so that all tours begin with the same
// badges.
void ClearUpgradeMarks() {
  ArsenalUI::sm_viewedLevelableUnits.clear();
  ArsenalUI::sm_viewedLevelableTowers.clear();
  if (TownHUDUI::Instance()) TownHUDUI::Instance()->ShowArsenalNotification();
}
void DescribeScreens(GameSession&, Arguments&) {
  ClearUpgradeMarks();
  const std::string file = Folders::Application() + "/seen.txt";
  Files::Replace(file, Tour(&PassTime).DescribeAll());
  std::printf("%s\n", file.c_str());
}

struct Command {
  const char* name;
  const char* help;
  void (*run)(GameSession&, Arguments&);
};

constexpr float c_hold = 1.2f;  // seconds

const Command c_commands[] = {
    {"ls", "[PATH]           lists the controls that can be tapped; PATH may leave out levels",
     [](GameSession&, Arguments& a_arguments) {
       DisplayPrinter::PrintTargets(TouchTarget::Controls(), a_arguments.Text());
     }},
    {"lsworld", "[PATH]      lists the buildings of the town or the points of the map",
     [](GameSession&, Arguments& a_arguments) {
       DisplayPrinter::PrintTargets(TouchTarget::World(), a_arguments.Text());
     }},
    {"press", "PATH [#N]     taps the first matching control, or skips N of them",
     [](GameSession&, Arguments& a_arguments) { TouchInput::Press(TouchTarget::Controls(), a_arguments.Text()); }},
    {"holdon", "PATH [#N]    the same with a long press",
     [](GameSession&, Arguments& a_arguments) {
       TouchInput::Press(TouchTarget::Controls(), a_arguments.Text(), c_hold);
     }},
    {"world", "PATH [#N]     taps a building or a point of the map",
     [](GameSession&, Arguments& a_arguments) { TouchInput::Press(TouchTarget::World(), a_arguments.Text()); }},
    {"tap", "X Y [SECONDS]   taps or holds a position; pixels from the upper left corner", Tap},
    {"drag", "X Y X Y        drags from one position to another", Drag},
    {"hold", "X Y X Y        the same, but the finger stays down until release", Hold},
    {"release", "            lifts that finger", [](GameSession&, Arguments&) { TouchInput::Release(); }},
    {"pinch", "FACTOR        moves two fingers apart (above 1) or together (below 1)",
     [](GameSession&, Arguments& a_arguments) { TouchInput::Pinch(a_arguments.Next(2.0f)); }},
    {"look", "X Y            scrolls until this tile is visible; counted from the centre, to the east and north", Look},
    {"back", "               presses the back key", [](GameSession&, Arguments&) { SeenScreen::PressBack(); }},
    {"type", "TEXT           types into the selected text field",
     [](GameSession& a_session, Arguments& a_arguments) {
       Input::Type(a_arguments.Text());
       a_session.Pass(0.1f);
     }},
    {"erase", "              deletes the text of that field",
     [](GameSession&, Arguments&) { TouchInput::EraseText(); }},
    {"texts", "[PATH]        lists the visible texts",
     [](GameSession&, Arguments& a_arguments) { DisplayPrinter::PrintTexts(a_arguments.Text()); }},
    {"covers", "             lists content that overlaps or extends beyond its window",
     [](GameSession&, Arguments&) { DisplayPrinter::PrintCovered(); }},
    {"where", "              prints the open screens and the state of the fight",
     [](GameSession&, Arguments&) { DisplayPrinter::PrintState(); }},
    {"shot", "NAME           saves a screenshot as NAME.png in the session's folder",
     [](GameSession&, Arguments& a_arguments) {
       DisplayPrinter::SaveScreenshot(Folders::Application() + "/" + a_arguments.Text() + ".png");
     }},
    {"sound", "[NAME]        records the sound in NAME.wav and the calls of the mixer in NAME.txt; without NAME, stops",
     RecordSound},
    {"tile", "X Y            taps a tile of the town, for example to use a power there", TapTile},
    {"film", "X Y [UNIT [SIZE]]  records each frame around a tile or a unit with this template id", Film},
    {"cut", "NAME            stops recording and saves all frames in one picture",
     [](GameSession&, Arguments& a_arguments) {
       FrameRecorder::End(Folders::Application() + "/" + a_arguments.Text() + ".png");
     }},
    {"size", "WIDTH HEIGHT   resizes the display", Size},
    {"pass", "SECONDS [FRAME] runs the game in frames of 0.1 or FRAME seconds", Pass},
    {"wait", "               runs the game until the loading screen is hidden", WaitForLoading},
    {"forward", "SECONDS     advances the clock at once, like a suspension of the device",
     [](GameSession& a_session, Arguments& a_arguments) { a_session.Forward(a_arguments.Next(0)); }},
    {"sleep", "SECONDS       the same with the game in the background",
     [](GameSession& a_session, Arguments& a_arguments) { a_session.Suspend(a_arguments.Next(0)); }},
    {"fight", "[SECONDS X Y] deploys all units at a tile until the fight is over", Fight},
    {"send", "UNIT X Y       deploys one unit, by its index in the army", Send},
    {"random", "SEED STEPS   taps random controls", TapAtRandom},
    {"tutorial", "[STEP]     follows the tutorial for one action, or until a step such as 1042/Open", FollowTutorial},
    {"console", "COMMAND     runs a console command, if files/data contained CSRConfig.xml at the start",
     [](GameSession& a_session, Arguments& a_arguments) {
       std::printf("%s\n", CSRCommandProcessor::ProcessCommand(a_arguments.Text()).ToString().c_str());
       a_session.Pass(0.1f);
     }},
    {"attack", "             lets another player attack this town",
     [](GameSession& a_session, Arguments&) { a_session.Server().Attack(QorvUserManager::LocalPlayerHandleID()); }},
    {"event", "NAME SECONDS [GRACE]  starts an event of content/server/Events.json", StartEvent},
    {"safe", "ID             gives the player a safe with this template id", AddSafe},
    {"fail",
     "CALL [WAY [TIMES]]  makes a server call fail; WAY: silent (not processed, no response), lost (processed, but no "
     "response), late (after 10 s of real time), refused, error (status 500) or html",
     SimulateFault},
    {"network", "off|on      switches the device's network", SetNetwork},
    {"restart",
     "            restarts the server, which loads its content again; no effect in a session started with join",
     [](GameSession& a_session, Arguments&) { a_session.RestartServer(); }},
    {"log", "CALL            prints the lines of the server's log that start with CALL",
     [](GameSession& a_session, Arguments& a_arguments) {
       for (const std::string& line : a_session.Server().Log(a_arguments.Text())) std::printf("%s\n", line.c_str());
     }},
    {"home", "               closes all screens and returns to the town",
     [](GameSession&, Arguments&) { Tour(&PassTime).GoHome(); }},
    {"tour", "               opens all screens and maps and writes their content to seen.txt", DescribeScreens},
    {"copy", "FOLDER         copies the session's data, so that another one can continue from here",
     [](GameSession&, Arguments& a_arguments) { GameSession::CopyTo(a_arguments.Text()); }},
    {"record", "             saves the server's record of the player as record.json", WriteRecord},
    {"compare", "            lists differences between the client's data, the display and that record", Compare},
};

}  // namespace

void PlayCommands::Run(GameSession& a_session, const std::string& a_line) {
  std::istringstream line(a_line);
  std::string name;
  line >> name;
  SoundMixer::LogCall("> " + a_line);
  const auto command =
      std::ranges::find_if(c_commands, [&](const Command& a_command) { return name == a_command.name; });
  if (command != std::end(c_commands)) {
    Arguments arguments(line);
    return command->run(a_session, arguments);
  }
  if (name != "help") return static_cast<void>(std::printf("unknown command %s; use help for a list\n", name.c_str()));
  for (const Command& each : c_commands) std::printf("  %s %s\n", each.name, each.help);
}

}  // namespace qorv
