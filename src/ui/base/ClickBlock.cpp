/*
 * Opens the blocker screen, moves it in front of its siblings and ties its lifetime to a shared
 * Screen object, whose destructor closes it.
 */
#include "ui/base/ClickBlock.h"

#include "engine/scene/SceneObject.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"

namespace qorv {

namespace {

struct Screen {
  ~Screen() {
    if (UIManager::HasInstance()) UIManager::Instance()->CloseUI(tid);
  }
  int32_t tid = GameSettings::Screens().ClickBlockerUITID();
};

}  // namespace

ClickBlock ClickBlock::Begin() {
  // Weak, so that this static does not itself keep the screen open; a new Screen is made only
  // after the last ClickBlock has gone.
  static std::weak_ptr<void> s_screen;
  ClickBlock block;
  // Without a UIManager the caller gets an empty ClickBlock that blocks nothing.
  if (!UIManager::HasInstance()) return block;
  if (UIPrefab* screen = UIManager::Instance()->OpenUI(GameSettings::Screens().ClickBlockerUITID())) {
    screen->Owner().MoveLast();
  }
  block.m_screen = s_screen.lock();
  if (!block.m_screen) block.m_screen = std::make_shared<Screen>();
  s_screen = block.m_screen;
  return block;
}

}  // namespace qorv
