// Registers the steps of the screen system with FrameLoop.
#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneTree.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Input.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/ScrollView.h"

namespace qorv {

namespace {

void LayOut() {
  Canvas::UpdateNow();
  if (!ScrollView::RaiseMoved()) return;
  SceneTree::RunStarted();  // run OnStarted of list rows that have just become visible, before they are drawn
  Canvas::UpdateNow();
}

constexpr int c_afterTheWindow = 100;

[[maybe_unused]] const bool s_registered = [] {
  FrameLoop::Register(FrameLoop::Phase::Inbox, &Input::Run, c_afterTheWindow);
  FrameLoop::Register(FrameLoop::Phase::Pointers, &Pointers::Run);
  FrameLoop::Register(FrameLoop::Phase::Layout, &LayOut);
  return true;
}();

}  // namespace

}  // namespace qorv
