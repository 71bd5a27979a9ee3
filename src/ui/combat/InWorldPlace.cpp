#include "ui/combat/InWorldPlace.h"

#include <algorithm>

#include "engine/screen/ScreenRect.h"
#include "ui/base/Screens.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/ranks/RankIconPanel.h"

namespace qorv {

float HighestPlace(const SceneObject& a_label, float a_left) {
  constexpr float c_gap = 8;
  constexpr float c_bars = 86;
  const MainUICanvas* canvas = MainUICanvas::Instance();
  const float belowBars = canvas ? canvas->OffsetHalfScreenSize().y - c_bars : 0;
  const WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  const SceneObject* rank = bar && bar->RankIcon() ? &bar->RankIcon()->Owner() : nullptr;
  if (!rank || !rank->Shown()) return belowBars;
  const Vector3 corner = a_label.Parent()->PointToLocal(rank->Rect()->Corners()[3]);
  return a_left > corner.x + c_gap ? belowBars : std::min(belowBars, corner.y - c_gap);
}

}  // namespace qorv
