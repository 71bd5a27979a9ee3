#include "engine/screen/Display.h"

#include "engine/screen/Canvas.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(Orientation) {
  type.Namespace("Engine");
  QORV_MEMBERS(Orientation, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight);
}

static DisplayFacts s_facts;
Event<> Display::OnChanged;

const DisplayFacts& Display::Facts() {
  return s_facts;
}

void Display::Set(const DisplayFacts& a_facts) {
  if (a_facts == s_facts) return;
  s_facts = a_facts;
  Canvas::FitAll();
  OnChanged.Raise();
}

void Display::SetSize(int a_width, int a_height) {
  DisplayFacts facts = s_facts;
  facts.width = facts.resolutionWidth = a_width;
  facts.height = facts.resolutionHeight = a_height;
  const bool isPortrait = a_height > a_width;
  if (isPortrait != (facts.orientation <= Orientation::PortraitUpsideDown)) {
    facts.orientation = isPortrait ? Orientation::Portrait : Orientation::LandscapeLeft;
  }
  Set(facts);
}

}  // namespace qorv
