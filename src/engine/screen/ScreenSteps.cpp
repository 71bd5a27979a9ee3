// What screens do in a frame.
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Input.h"

namespace qorv {

namespace {

constexpr int c_afterTheWindow = 100;

[[maybe_unused]] const bool s_joined = [] {
  FrameLoop::Join(FrameLoop::Part::Inbox, &Input::Run, c_afterTheWindow);
  return true;
}();

}  // namespace

}  // namespace qorv
