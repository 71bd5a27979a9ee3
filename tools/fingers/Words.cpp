#include "Words.h"

#include <algorithm>
#include <cstdio>
#include <sstream>

#include "Ears.h"
#include "Eyes.h"
#include "Hand.h"
#include "Life.h"
#include "Reel.h"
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
#include "ui/army/ArsenalUI.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

namespace {

// Reads the arguments of a command in order.
class Rest {
 public:
  explicit Rest(std::istringstream& a_line) : m_line(a_line) {}
  template <class T>
  T Next(T a_otherwise) {
    T value;
    return m_line >> value ? value : a_otherwise;
  }
  Vector2 Place() {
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

void WaitForLoading(Life& a_life, Rest&) {
  constexpr int c_longest = 60;
  for (int i = 0; i < c_longest && !LoadingScreen::IsHidden(); ++i) a_life.Pass(1);
  a_life.Pass(2);
}

void AddSafe(Life&, Rest& a_rest) {
  const auto action = New<CSRAddSafeAction>();
  action->m_safeID = a_rest.Next(0);
  const Ref<SafeTemplate> safe = SafeManager::Find(action->m_safeID);
  if (!safe) return void(std::printf("there is no such safe\n"));
  ServerActionManager::SendAction(action);
  const PlayerData& player = *Current::Player()->Data;
  player.Info->Locksmith->AddSafe(New<SafeData>(*safe, player.PvP->CurrentBandID()));
  if (TownHUDUI::Instance()) TownHUDUI::Instance()->RefreshLocksmith();
}

void StartEvent(Life& a_life, Rest& a_rest) {
  const std::string event = a_rest.Next<std::string>("");
  const int32_t seconds = a_rest.Next(0);
  a_life.Server().StartEvent(event, seconds, a_rest.Next(0));
}

void Fail(Life& a_life, Rest& a_rest) {
  const std::string call = a_rest.Next<std::string>("");
  const std::string way = a_rest.Next<std::string>("silent");
  Fault fault{.call = call, .times = a_rest.Next(1000)};
  if (way == "refuses") fault.what = Fault::Refuse, fault.code = 1, fault.text = "ActionBatchFail";
  if (way == "breaks") fault.what = Fault::Code;
  if (way == "babbles") fault.what = Fault::Text, fault.text = "<html>Please sign in to this network</html>";
  a_life.Server().Disturb(fault);
  TestGameServer::SetSilent(call.c_str(), fault.what == Fault::Ignore);
}

void SetNetwork(Life&, Rest& a_rest) {
  Network::SetKind(a_rest.Next<std::string>("") == "off" ? NetworkKind::None : NetworkKind::Local);
}

void Fight(Life&, Rest& a_rest) {
  const float longest = a_rest.Next(120.0f);
  const int32_t x = a_rest.Next(14);
  Hand::Fight(longest, x, a_rest.Next(3));
}

void Send(Life&, Rest& a_rest) {
  const size_t unit = a_rest.Next<size_t>(0);
  const int32_t x = a_rest.Next(0);
  Hand::Send(unit, x, a_rest.Next(0));
}

void Hear(Life&, Rest& a_rest) {
  const std::string name = a_rest.Text();
  Ears::Hear(name.empty() ? "" : Folders::Application() + "/" + name);
}

void Look(Life&, Rest& a_rest) {
  const int32_t x = a_rest.Next(0);
  Hand::Look(x, a_rest.Next(0));
}

void TapTile(Life&, Rest& a_rest) {
  const int32_t x = a_rest.Next(0);
  Hand::TapTile(x, a_rest.Next(0));
}

void Film(Life&, Rest& a_rest) {
  const int32_t x = a_rest.Next(0);
  const int32_t y = a_rest.Next(0);
  const int32_t unit = a_rest.Next(0);
  Reel::Begin(GridData::GridToWorldCoordinatesCentered(x, y).ToVector(), unit, a_rest.Next(240));
}

void Size(Life& a_life, Rest& a_rest) {
  const int width = a_rest.Next(1136);
  Eyes::Open(width, a_rest.Next(640));
  a_life.Pass(0.1f);
}

void Pass(Life& a_life, Rest& a_rest) {
  const float seconds = a_rest.Next(1.0f);
  a_life.Pass(seconds, std::max(0.001f, a_rest.Next(0.1f)));
}

void Tap(Life&, Rest& a_rest) {
  const Vector2 at = a_rest.Place();
  Hand::Tap(at, a_rest.Next(0.0f));
}

void Drag(Life&, Rest& a_rest) {
  const Vector2 from = a_rest.Place();
  Hand::Drag(from, a_rest.Place());
}

void Hold(Life&, Rest& a_rest) {
  const Vector2 from = a_rest.Place();
  Hand::Hold(from, a_rest.Place());
}

// Follows the running lessons, as a new player would.
void Obey(Life& a_life, Rest& a_rest) {
  constexpr int c_longest = 600;
  static TutorialPlayer s_player;
  const std::string place = a_rest.Text();
  std::string last;
  for (int i = 0; i < c_longest; ++i) {
    const std::string now = TutorialPlayer::CurrentStep();
    if (now != last) std::printf("%s\n", now.c_str());
    last = now;
    if (place.empty() ? i > 0 : now.find(place) != now.npos) return;
    s_player.Act();
    a_life.Keep();
  }
}

void WriteRecord(Life& a_life, Rest&) {
  const std::string file = Folders::Application() + "/record.json";
  Files::Replace(file, a_life.Server().Record(QorvUserManager::LocalPlayerHandleID()).ToText());
  std::printf("%s\n", file.c_str());
}

void PassTime(float a_seconds) {
  Life::Pass(a_seconds, std::min(a_seconds, 0.25f));
}
void Compare(Life& a_life, Rest&) {
  if (!HomeState::SendActions(&PassTime))
    std::printf("requests are still running: %s\n", HomeState::PendingWork().c_str());
  const Json record = a_life.Server().Record(QorvUserManager::LocalPlayerHandleID());
  for (const std::string& fault : Records::Differences(record)) std::printf("%s\n", fault.c_str());
  const std::string seen = Goods::DifferencesOnScreen();
  if (!seen.empty()) std::printf("on the display: %s\n", seen.c_str());
}

void Wander(Life&, Rest& a_rest) {
  const uint32_t seed = a_rest.Next(1u);
  Hand::Wander(seed, a_rest.Next(100));
}

// Removes the marks of viewed upgrades, which are also lost at each start, so that all tours begin with the same
// badges.
void Remind() {
  ArsenalUI::sm_viewedLevelableUnits.clear();
  ArsenalUI::sm_viewedLevelableTowers.clear();
  if (TownHUDUI::Instance()) TownHUDUI::Instance()->ShowArsenalNotification();
}
void TakeTour(Life&, Rest&) {
  Remind();
  const std::string file = Folders::Application() + "/seen.txt";
  Files::Replace(file, Tour(&PassTime).Take());
  std::printf("%s\n", file.c_str());
}

struct Word {
  const char* name;
  const char* help;
  void (*does)(Life&, Rest&);
};

constexpr float c_hold = 1.2f;  // seconds

const Word c_words[] = {
    {"ls", "[PATH]           lists the controls that can be tapped; PATH may leave out levels",
     [](Life&, Rest& a_rest) { Eyes::List(TouchTarget::Controls(), a_rest.Text()); }},
    {"lsworld", "[PATH]      lists the buildings of the town or the points of the map",
     [](Life&, Rest& a_rest) { Eyes::List(TouchTarget::World(), a_rest.Text()); }},
    {"press", "PATH [#N]     taps the first matching control, or skips N of them",
     [](Life&, Rest& a_rest) { Hand::Press(TouchTarget::Controls(), a_rest.Text()); }},
    {"holdon", "PATH [#N]    the same with a long press",
     [](Life&, Rest& a_rest) { Hand::Press(TouchTarget::Controls(), a_rest.Text(), c_hold); }},
    {"world", "PATH [#N]     taps a building or a point of the map",
     [](Life&, Rest& a_rest) { Hand::Press(TouchTarget::World(), a_rest.Text()); }},
    {"tap", "X Y [SECONDS]   taps or holds a position; pixels from the upper left corner", Tap},
    {"drag", "X Y X Y        drags from one position to another", Drag},
    {"hold", "X Y X Y        the same, but the finger stays down until release", Hold},
    {"release", "            lifts that finger", [](Life&, Rest&) { Hand::Release(); }},
    {"pinch", "FACTOR        moves two fingers apart (above 1) or together (below 1)",
     [](Life&, Rest& a_rest) { Hand::Pinch(a_rest.Next(2.0f)); }},
    {"look", "X Y            scrolls until this tile is visible", Look},
    {"back", "               presses the back key", [](Life&, Rest&) { SeenScreen::PressBack(); }},
    {"type", "TEXT           types into the selected text field",
     [](Life& a_life, Rest& a_rest) {
       Input::Type(a_rest.Text());
       a_life.Pass(0.1f);
     }},
    {"erase", "              deletes the text of that field", [](Life&, Rest&) { Hand::Erase(); }},
    {"texts", "[PATH]        lists the visible texts", [](Life&, Rest& a_rest) { Eyes::Texts(a_rest.Text()); }},
    {"covers", "             lists content that overlaps or extends beyond its window",
     [](Life&, Rest&) { Eyes::Covers(); }},
    {"where", "              prints the open screens and the state of the fight", [](Life&, Rest&) { Eyes::Where(); }},
    {"shot", "NAME           saves a screenshot as NAME.png in the session's folder",
     [](Life&, Rest& a_rest) { Eyes::Shot(Folders::Application() + "/" + a_rest.Text() + ".png"); }},
    {"hear", "[NAME]         records the sound in NAME.wav and the calls of the mixer in NAME.txt; without NAME, stops",
     Hear},
    {"tile", "X Y            taps a tile of the town, for example to use a power there", TapTile},
    {"film", "X Y [UNIT [SIZE]]  records each frame around a tile or a unit with this template id", Film},
    {"cut", "NAME            stops recording and saves all frames in one picture",
     [](Life&, Rest& a_rest) { Reel::End(Folders::Application() + "/" + a_rest.Text() + ".png"); }},
    {"size", "WIDTH HEIGHT   resizes the display", Size},
    {"pass", "SECONDS [FRAME] runs the game in frames of 0.1 or FRAME seconds", Pass},
    {"wait", "               runs the game until the loading screen is hidden", WaitForLoading},
    {"forward", "SECONDS     advances the clock at once, like a suspension of the device",
     [](Life& a_life, Rest& a_rest) { a_life.Forward(a_rest.Next(0)); }},
    {"sleep", "SECONDS       the same with the game in the background",
     [](Life& a_life, Rest& a_rest) { a_life.Sleep(a_rest.Next(0)); }},
    {"fight", "[SECONDS X Y] deploys all units at a tile until the fight is over", Fight},
    {"send", "UNIT X Y       deploys one unit, by its index in the army", Send},
    {"wander", "SEED STEPS   taps random controls", Wander},
    {"obey", "[STEP]         follows the tutorial once, or until it reaches a step such as 1042/Open", Obey},
    {"say", "COMMAND         runs a console command, if files/data contained CSRConfig.xml at the start",
     [](Life& a_life, Rest& a_rest) {
       std::printf("%s\n", CSRCommandProcessor::ProcessCommand(a_rest.Text()).ToString().c_str());
       a_life.Pass(0.1f);
     }},
    {"attack", "             lets another player attack this town",
     [](Life& a_life, Rest&) { a_life.Server().Attack(QorvUserManager::LocalPlayerHandleID()); }},
    {"event", "NAME SECONDS [GRACE]  starts an event of content/server/Events.json", StartEvent},
    {"safe", "ID             gives the player a safe with this template id", AddSafe},
    {"fail",
     "CALL [WAY [TIMES]]  makes a server call fail; WAY: silent, refuses, breaks (status 500) or babbles (HTML)", Fail},
    {"network", "off|on      switches the device's network", SetNetwork},
    {"log", "CALL            prints the lines of the server's log that start with CALL",
     [](Life& a_life, Rest& a_rest) {
       for (const std::string& line : a_life.Server().Log(a_rest.Text())) std::printf("%s\n", line.c_str());
     }},
    {"home", "               closes all screens and returns to the town",
     [](Life&, Rest&) { Tour(&PassTime).GoHome(); }},
    {"tour", "               opens all screens and maps and writes their content to seen.txt", TakeTour},
    {"copy", "FOLDER         copies the session's data, so that another one can continue from here",
     [](Life&, Rest& a_rest) { Life::CopyTo(a_rest.Text()); }},
    {"record", "             saves the server's record of the player as record.json", WriteRecord},
    {"compare", "            lists differences between the client's data, the display and that record", Compare},
};

}  // namespace

void Words::Do(Life& a_life, const std::string& a_line) {
  std::istringstream line(a_line);
  std::string name;
  line >> name;
  SoundMixer::Note("> " + a_line);
  const auto word = std::ranges::find_if(c_words, [&](const Word& a_word) { return name == a_word.name; });
  if (word != std::end(c_words)) {
    Rest rest(line);
    return word->does(a_life, rest);
  }
  if (name != "help") return static_cast<void>(std::printf("unknown command; help lists all\n"));
  for (const Word& each : c_words) std::printf("  %s %s\n", each.name, each.help);
}

}  // namespace qorv
