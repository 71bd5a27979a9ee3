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
#include "engine/device/Network.h"
#include "engine/screen/Input.h"
#include "engine/sound/SoundMixer.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "monkey/Goods.h"
#include "monkey/Home.h"
#include "monkey/Records.h"
#include "monkey/Tour.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "screens/SeenScreen.h"
#include "server/Newcomer.h"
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
#include "support/TestGameServer.h"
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
  TestGameServer::SetSilent(call.c_str(), fault.what == Fault::Silence);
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
  static Newcomer s_newcomer;
  const std::string place = a_rest.Text();
  std::string last;
  for (int i = 0; i < c_longest; ++i) {
    const std::string now = Newcomer::Where();
    if (now != last) std::printf("%s\n", now.c_str());
    last = now;
    if (place.empty() ? i > 0 : now.find(place) != now.npos) return;
    s_newcomer.Act();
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
  if (!Home::TellServer(&PassTime)) std::printf("not quiet: %s\n", Home::WhatWaits().c_str());
  const Json record = a_life.Server().Record(QorvUserManager::LocalPlayerHandleID());
  for (const std::string& fault : Records::Faults(record)) std::printf("%s\n", fault.c_str());
  const std::string seen = Goods::FaultsOnScreen();
  if (!seen.empty()) std::printf("on the screen %s\n", seen.c_str());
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
    {"ls", "[PATH]           what a finger reaches; the parts of a path may leave names out",
     [](Life&, Rest& a_rest) { Eyes::List(Reach::Controls(), a_rest.Text()); }},
    {"lsworld", "[PATH]      the same of the world: buildings, or points of the map",
     [](Life&, Rest& a_rest) { Eyes::List(Reach::World(), a_rest.Text()); }},
    {"press", "PATH [#N]     the first that fits, or the one after N others",
     [](Life&, Rest& a_rest) { Hand::Press(Reach::Controls(), a_rest.Text()); }},
    {"holdon", "PATH [#N]    for a while",
     [](Life&, Rest& a_rest) { Hand::Press(Reach::Controls(), a_rest.Text(), c_hold); }},
    {"world", "PATH [#N]     presses in the world",
     [](Life&, Rest& a_rest) { Hand::Press(Reach::World(), a_rest.Text()); }},
    {"tap", "X Y [SECONDS]   pixels from the upper left corner", Tap},
    {"drag", "X Y X Y", Drag},
    {"hold", "X Y X Y        the same without letting go", Hold},
    {"release", "            does that", [](Life&, Rest&) { Hand::Release(); }},
    {"pinch", "FACTOR        two fingers that go apart by it, or together",
     [](Life&, Rest& a_rest) { Hand::Pinch(a_rest.Next(2.0f)); }},
    {"look", "X Y            pulls the ground until a tile is in sight", Look},
    {"back", "               the key that leads back", [](Life&, Rest&) { SeenScreen::PressBack(); }},
    {"type", "TEXT",
     [](Life& a_life, Rest& a_rest) {
       Input::Type(a_rest.Text());
       a_life.Pass(0.1f);
     }},
    {"erase", "              what was typed", [](Life&, Rest&) { Hand::Erase(); }},
    {"texts", "[PATH]        what can be read", [](Life&, Rest& a_rest) { Eyes::Texts(a_rest.Text()); }},
    {"covers", "             what lies over each other, or hangs out of its window",
     [](Life&, Rest&) { Eyes::Covers(); }},
    {"where", "              which screens are open, and how the fight stands", [](Life&, Rest&) { Eyes::Where(); }},
    {"shot", "NAME           a picture, NAME.png in the life's folder",
     [](Life&, Rest& a_rest) { Eyes::Shot(Folders::Application() + "/" + a_rest.Text() + ".png"); }},
    {"hear",
     "[NAME]         records NAME.wav from now on, and in NAME.txt what was asked of the mixer; without one ends it",
     Hear},
    {"tile", "X Y            taps one of the town, as a power wants it", TapTile},
    {"film", "X Y [UNIT [SIZE]]  takes each frame from here on, around a tile or a fighter of that kind", Film},
    {"cut", "NAME            ends that, with all frames in one picture",
     [](Life&, Rest& a_rest) { Reel::End(Folders::Application() + "/" + a_rest.Text() + ".png"); }},
    {"size", "WIDTH HEIGHT   of the display", Size},
    {"pass", "SECONDS [FRAME] in frames of 0.1 s, or as long as told", Pass},
    {"wait", "               until nothing loads", WaitForLoading},
    {"forward", "SECONDS     hours at once, with the game open",
     [](Life& a_life, Rest& a_rest) { a_life.Forward(a_rest.Next(0)); }},
    {"sleep", "SECONDS       hours away from it", [](Life& a_life, Rest& a_rest) { a_life.Sleep(a_rest.Next(0)); }},
    {"fight", "[SECONDS X Y] sends everybody to a tile until the fight is over", Fight},
    {"send", "UNIT X Y       one, by his place in the army", Send},
    {"wander", "SEED STEPS    presses anything", Wander},
    {"obey", "[STEP]         does what is shown: once, or until a lesson is there, as 1042/Open", Obey},
    {"say", "COMMAND         of the console, if CSRConfig.xml lay in files/data of the life when it started",
     [](Life& a_life, Rest& a_rest) {
       std::printf("%s\n", CSRCommandProcessor::ProcessCommand(a_rest.Text()).ToString().c_str());
       a_life.Pass(0.1f);
     }},
    {"attack", "             another town attacks this one",
     [](Life& a_life, Rest&) { a_life.Server().Attack(QorvUserManager::LocalPlayerHandleID()); }},
    {"event", "NAME SECONDS [GRACE]  of content/server/Events.json", StartEvent},
    {"safe", "ID             gives the player one", AddSafe},
    {"fail", "CALL [WAY [TIMES]]  from now on the server is silent to it, refuses, breaks or babbles", Fail},
    {"network", "off|on     of the device", SetNetwork},
    {"log", "CALL            lines of the server's log that begin so",
     [](Life& a_life, Rest& a_rest) {
       for (const std::string& line : a_life.Server().Log(a_rest.Text())) std::printf("%s\n", line.c_str());
     }},
    {"home", "               back to the town, with nothing over it", [](Life&, Rest&) { Tour(&PassTime).GoHome(); }},
    {"tour", "               looks at all screens and maps, and writes down what is seen there", TakeTour},
    {"copy", "FOLDER         of this life, from which another one can go on",
     [](Life&, Rest& a_rest) { Life::CopyTo(a_rest.Text()); }},
    {"record", "             writes down what the server knows of the player", WriteRecord},
    {"compare", "            tells where the client's copy of the player, or a counter, differs from that", Compare},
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
  if (name != "help") return static_cast<void>(std::printf("unknown; help lists the words\n"));
  for (const Word& each : c_words) std::printf("  %s %s\n", each.name, each.help);
}

}  // namespace qorv
