#include "ui/hud/BarHold.h"

#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"

namespace qorv {

using RTYPE = Enums::RTYPE;

static void Add(std::vector<std::shared_ptr<void>>& a_held, RTYPE a_type) {
  ResourceBarPanel* bar = ResourceHUD::HasInstance() ? ResourceHUD::Instance()->GetResourceBar(a_type) : nullptr;
  if (bar) a_held.push_back(bar->Hold());
}

BarHold::BarHold(Enums::RTYPE a_type) {
  if (a_type == RTYPE::NONE) {
    *this = Except(RTYPE::NONE);
  } else {
    Add(m_bars, a_type);
  }
}

BarHold BarHold::Except(Enums::RTYPE a_type) {
  BarHold hold;
  for (const RTYPE type : {RTYPE::GOLD, RTYPE::DUST, RTYPE::TP}) {
    if (type != a_type) Add(hold.m_bars, type);
  }
  return hold;
}

}  // namespace qorv
