#include "driver/game/Tour.h"

#include <algorithm>
#include <vector>

#include "client/input/InputManager.h"
#include "client/world/WorldMapClientManager.h"
#include "driver/game/Home.h"
#include "driver/screens/Reach.h"
#include "driver/screens/ScreenLook.h"
#include "driver/screens/SeenScreen.h"
#include "driver/screens/Sights.h"
#include "engine/screen/Input.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {

// A button of the town, and further buttons on the screen that it opens.
struct Place {
  const char* button;
  std::vector<const char*> inside;
};
static const std::vector<Place>& Places() {
  static const std::vector<Place> s_places = {
      {"Menu/Arsenal", {"Seats/Row/ArsenalSelectedUnitEntry(Clone)/Home"}},
      {"Menu/Shop", {}},
      {"Menu/Build", {}},
      {"Missions", {}},
      {"Trophies", {}},
      {"Buttons/Events",
       {"Rows/Harvest", "Rows/Purse", "Rows/Squatters", "Rows/Raid", "Rows/Loosening", "Rows/Meltdown"}},
      {"Buttons/Defence", {}},
      {"Chat/Open", {}},
      {"Side/Newspaper", {}},
      {"Side/Meteors", {}},
      {"Side/Friends", {"First/Members", "Side/Safe"}},
      {"Side/Options", {}},
      {"Town/Star", {}}};
  return s_places;
}

static std::string Press(std::string_view a_button) {
  return SeenScreen(&MainUICanvas::Instance()->Owner()).Press(a_button);
}

std::string Tour::Take() {
  m_seen.clear();
  GoHome();
  // Opens the mailbox first, because after each start all mail is marked as new.
  Press("Side/Friends");
  Rest();
  Press("Tabs/Mail/Other");
  Rest();
  GoHome();
  Look("Town");
  for (const Place& place : Places()) {
    GoHome();
    if (!Open(place.button)) continue;
    SeeTabs(place.button);
    for (const char* inside : place.inside) {
      GoHome();
      Press(place.button);
      Rest();
      Open(inside);
    }
  }
  SeeWorld();
  return m_seen;
}

void Tour::Rest() {
  constexpr float c_longest = 30;
  m_pass(1);
  for (float i = 0; i < c_longest && (!LoadingScreen::IsHidden() || !Home::IsQuiet() || IsAnythingAnimated()); ++i) {
    m_pass(1);
  }
  m_pass(1);
}

void Tour::Tap(Vector2 a_at) const {
  constexpr float c_frame = 1.0f / 30;
  Input::FingerDown(1, a_at);
  m_pass(c_frame);
  Input::FingerUp(1, a_at);
  m_pass(c_frame);
}

void Tour::Look(const std::string& a_place) {
  Rest();
  m_seen += "=== " + a_place + "\n" + Sights();
}

// Uses the back key, and the buttons that close a screen where the key has no effect.
void Tour::GoHome() {
  constexpr int c_longest = 20;
  for (int i = 0; i < c_longest && !Home::WhyNot().empty(); ++i) {
    const std::vector<Reach> controls = Reach::Controls();
    auto way = controls.end();
    for (const char* name : Home::WaysOut()) {  // the best match first
      if (way != controls.end()) break;
      way = std::ranges::find_if(controls, [name](const Reach& a) { return a.Name().ends_with(name); });
    }
    i % 3 == 2 && way != controls.end() ? Tap(way->at) : SeenScreen::PressBack();
    Rest();
  }
  if (InputManager::HasInstance())
    InputManager::Instance()->DeselectCurrentObject();  // a tap may have selected a building
}

bool Tour::Open(const std::string& a_button) {
  const std::string fault = Press(a_button);
  if (fault.empty()) Look(a_button);
  return fault.empty();
}

void Tour::SeeTabs(const std::string& a_place) {
  std::vector<std::string> seen;
  while (const std::optional<Reach> tab = Reach::NextTab(seen)) {
    Tap(tab->at);
    Look(a_place + " " + seen.back());
  }
}

// --- Maps ---

void Tour::OpenWorld() {
  GoHome();
  Press("Attack");
  Rest();
  // The map opens at the region that was shown last.
  if (WorldMapClientManager::Instance()->WorldMapState() == WORLDMAP_STATE::OPEN_REGION) SeenScreen::PressBack();
  Rest();
}

void Tour::SeeWorld() {
  OpenWorld();
  Look("World");
  std::vector<std::string> regions;
  for (const Reach& region : Reach::World()) regions.push_back(region.Name());
  for (const std::string& region : regions) {
    OpenWorld();
    const std::vector<Reach> all = Reach::World();
    const auto found = std::ranges::find(all, region, &Reach::Name);
    if (found == all.end()) continue;
    Tap(found->at);
    Look(region);
  }
  GoHome();
}

}  // namespace qorv
