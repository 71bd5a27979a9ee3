#include "tools/fingers/DisplayPrinter.h"

#include <algorithm>
#include <cstdio>
#include <sstream>

#include <fmt/format.h>

#include "client/start/QorvSimClient.h"
#include "client/world/WorldMapClientManager.h"
#include "driver/screens/CoveredContent.h"
#include "driver/screens/ScreenChecks.h"
#include "engine/content/TreePath.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScreenRect.h"
#include "engine/window/Window.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {

std::string DisplayPrinter::NameOf(const TouchTarget& a_target) {
  return WithoutCloneSuffixes(a_target.Name());
}

bool DisplayPrinter::Matches(const std::string& a_name, const std::string& a_path) {
  std::istringstream parts(a_path);
  size_t at = 0;
  for (std::string part; std::getline(parts, part, '/');) {
    at = a_name.find(part, at);
    if (at == a_name.npos) return false;
    at += part.size();
  }
  return true;
}

void DisplayPrinter::PrintTargets(const std::vector<TouchTarget>& a_targets, const std::string& a_path) {
  for (const TouchTarget& target : a_targets) {
    const std::string name = NameOf(target);
    if (!Matches(name, a_path)) continue;
    std::printf("%4.0f %4.0f %s%s\n", target.at.x, static_cast<float>(Display::Height()) - target.at.y, name.c_str(),
                target.isUsable ? "" : "  [off]");
  }
}

void DisplayPrinter::PrintTexts(const std::string& a_path) {
  constexpr size_t c_width = 90;
  for (const Canvas* canvas : Scenes::All<Canvas>()) {
    if (!canvas->IsRoot()) continue;
    for (const Label* label : canvas->Owner().GetAllInChildren<Label>()) {
      if (!label->Running() || label->Text().empty()) continue;
      const std::string name = WithoutCloneSuffixes(TreePath::Of(label->Owner()));
      const auto corners = label->Owner().Rect()->Corners();
      if (!Matches(name, a_path) || !TouchTarget::IsOnDisplay(((corners[0] + corners[2]) * 0.5f).XY())) continue;
      std::string text = label->Text();
      std::ranges::replace(text, '\n', '|');
      std::printf("%-90s %s\n", name.substr(name.size() - std::min(name.size(), c_width)).c_str(), text.c_str());
    }
  }
}

void DisplayPrinter::PrintCovered() {
  for (const CoveredContent& covered : CoveredContent::FindAll())
    std::printf("%s\n", WithoutCloneSuffixes(covered.fault).c_str());
}

void DisplayPrinter::PrintState() {
  if (!QorvSimClient::HasInstance()) return void(std::printf("the game has not started\n"));
  const CombatManager& combat = *Current::Combat();
  const bool isMapOpen = WorldMapClientManager::HasInstance() && WorldMapClientManager::Instance()->MapIsOpen();
  std::printf("loading %d, in combat %d, stage %d, stars %d, map %d\n", !LoadingScreen::IsHidden(), combat.InCombat(),
              static_cast<int>(combat.CurrentStage), combat.StarsAwarded, isMapOpen);
  for (const std::string& screen : OpenScreenNames()) std::printf("%s ", screen.c_str());
  std::printf("\n");
}

static std::string DisplayFile() {
  return Folders::Application() + "/display";
}

void DisplayPrinter::OpenDisplay() {
  int width = 1136, height = 640;
  if (Files::Exists(DisplayFile())) std::istringstream(Files::Read(DisplayFile())) >> width >> height;
  OpenDisplay(width, height);
}

void DisplayPrinter::OpenDisplay(int a_width, int a_height) {
  Files::Replace(DisplayFile(), fmt::format("{} {}", a_width, a_height));
  std::string fault;
  if (!Window::Open(a_width, a_height, "Qorv", true, fault))
    std::printf("cannot draw screenshots: %s\n", fault.c_str());
  Display::SetSize(a_width, a_height);
  Window::SetDrawing(false);  // only screenshots are drawn, so that frames run faster
}

void DisplayPrinter::SaveScreenshot(const std::string& a_file) {
  Window::SetDrawing(true);
  FrameLoop::Step(0);
  Window::SetDrawing(false);
  std::printf("%s\n", Window::Screenshot(a_file) ? a_file.c_str() : "cannot save a screenshot");
}

}  // namespace qorv
