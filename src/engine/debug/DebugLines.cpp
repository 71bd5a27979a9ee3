#include "engine/debug/DebugLines.h"

#include "engine/frame/FrameLoop.h"
#include "foundation/time/Clock.h"

namespace qorv {

namespace {

std::vector<DebugLines::Item>& Lines() {
  static std::vector<DebugLines::Item> lines;
  return lines;
}

// Removes expired lines. Runs after drawing, so that every line is shown for at least one frame.
void DropOld() {
  std::erase_if(Lines(), [](const DebugLines::Item& a_line) { return a_line.until <= Clock::Game(); });
}

}  // namespace

void DebugLines::Line(Vector3 a_from, Vector3 a_to, Color a_color, float a_seconds) {
  [[maybe_unused]] static const bool registered = FrameLoop::Register(FrameLoop::Phase::Drawing, &DropOld, 1000);
  Lines().push_back({a_from, a_to, a_color, Clock::Game() + a_seconds});
}

const std::vector<DebugLines::Item>& DebugLines::All() {
  return Lines();
}

}  // namespace qorv
