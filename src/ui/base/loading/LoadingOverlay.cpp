#include "ui/base/loading/LoadingOverlay.h"

#include <map>
#include <set>

#include "ui/base/UIManager.h"
#include "ui/base/UISettings.h"

namespace qorv {

namespace {

// The pending requests of one overlay.
struct OverlayTracker {
  Ref<SceneObject> parent;
  std::set<std::string> requestIDs;
  Ref<UIPrefab> instance;
};
std::map<const SceneObject*, OverlayTracker> s_overlays;  // by parent; null: covers all screens

}  // namespace

int32_t LoadingOverlay::ModalTID() {
  static int32_t s_tid = 0;
  if (s_tid == 0) s_tid = UISettings::ReadTID("LoadingOverlayModalTID");
  return s_tid;
}
int32_t LoadingOverlay::NonModalTID() {
  static int32_t s_tid = 0;
  if (s_tid == 0) s_tid = UISettings::ReadTID("LoadingOverlayNonModalTID");
  return s_tid;
}

void LoadingOverlay::Push(bool a_modal, SceneObject* a_parent, const std::string& a_requestID) {
  const int32_t tid = a_modal ? ModalTID() : NonModalTID();
  if (tid == 0) return;
  std::erase_if(s_overlays, [](const auto& a_entry) { return a_entry.first && !a_entry.second.parent; });
  OverlayTracker& tracker = s_overlays[a_parent];
  tracker.parent = a_parent;
  tracker.requestIDs.insert(a_requestID);
  // The overlay may have been closed together with all other screens.
  const bool isCovered = tracker.instance && tracker.instance->Running();
  UIManager* manager = isCovered ? nullptr : UIManager::Instance();
  if (!manager) return;
  tracker.instance = manager->OpenUI(tid);
  if (tracker.instance && a_parent) tracker.instance->Owner().SetParent(a_parent, Keep::Local);
}

void LoadingOverlay::Pop(SceneObject* a_parent, const std::string& a_requestID) {
  const auto found = s_overlays.find(a_parent);
  if (found == s_overlays.end()) return;
  found->second.requestIDs.erase(a_requestID);
  if (!found->second.requestIDs.empty()) return;
  const Ref<UIPrefab> overlay = found->second.instance;
  s_overlays.erase(found);
  if (overlay) overlay->CloseSelf();
}

}  // namespace qorv
