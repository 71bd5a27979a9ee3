#include "ui/widgets/MoveToPopup.h"

#include <unordered_map>

#include "engine/scene/Scenes.h"
#include "engine/screen/Effects.h"
#include "platform/scene/Transform_Extension.h"
#include "ui/widgets/UITween.h"

namespace qorv {

namespace {

constexpr float c_fadeSeconds = 0.25f;

struct CanvasGroupState {
  Ref<SceneObject> object;  // holds the place that it is found by
  float originalAlpha;
  bool originalInteractable;
  bool originalBlocksRaycasts;
  Ref<SceneObject> originalParent;
  int originalSiblingIndex;

  explicit CanvasGroupState(const FadeGroup& a_group)
      : object(&a_group.Owner()),
        originalAlpha(a_group.Opacity()),
        originalInteractable(a_group.Interactive()),
        originalBlocksRaycasts(a_group.BlocksHits()),
        originalParent(a_group.Owner().Parent()),
        originalSiblingIndex(a_group.Owner().Order()) {}

  void ApplyTo(FadeGroup& a_group) const {
    a_group.SetOpacity(originalAlpha);
    a_group.SetInteractive(originalInteractable);
    a_group.SetBlocksHits(originalBlocksRaycasts);
    Transform_Extension::SetParentWorldPositionStays(&a_group.Owner(), originalParent);
    a_group.Owner().SetOrder(originalSiblingIndex);
  }
};

std::unordered_map<const SceneObject*, CanvasGroupState> s_popups;

void Restore(const Ref<FadeGroup>& a_group, const SceneObject* a_object, const std::function<void()>& a_callback) {
  const auto found = s_popups.find(a_object);
  if (found != s_popups.end()) {
    const CanvasGroupState state = found->second;
    s_popups.erase(found);
    if (a_group) state.ApplyTo(*a_group);
  }
  if (a_callback) a_callback();
}

}  // namespace

void MoveToPopup::Popup(FadeGroup* a_cg, float a_secsToShow, bool a_fade, bool a_allowInteraction,
                        std::function<void()> a_callback, SceneObject* a_overridePlaceholder) {
  if (!a_cg) return;
  SceneObject& object = a_cg->Owner();
  const float fadeTime = a_fade ? c_fadeSeconds : 0;
  float appearTime = fadeTime;
  if (s_popups.contains(&object)) {
    UITween::Kill(&object);
    if (a_secsToShow != c_untilRemoved) appearTime = fadeTime * (1 - a_cg->Opacity());
  } else {
    s_popups.emplace(&object, CanvasGroupState(*a_cg));
    if (a_fade) a_cg->SetOpacity(0);
    SceneObject* place = a_overridePlaceholder ? a_overridePlaceholder : Scenes::FindTag("SpeechBubbleAnchor");
    Transform_Extension::SetParentWorldPositionStays(&object, place);
    a_cg->SetInteractive(a_allowInteraction && a_cg->Interactive());
  }
  UITweenSequence& sequence = UITween::On(&object).ToAlpha(a_cg, 1, appearTime);
  if (a_secsToShow == c_untilRemoved) return;
  sequence.Wait(a_secsToShow)
      .ToAlpha(a_cg, 0, fadeTime)
      .Call([group = Ref<FadeGroup>(a_cg), key = &object, callback = std::move(a_callback)] {
        Restore(group, key, callback);
      });
}

void MoveToPopup::Remove(FadeGroup* a_cg, bool a_fade, std::function<void()> a_callback) {
  if (!a_cg || !s_popups.contains(&a_cg->Owner())) return;
  SceneObject& object = a_cg->Owner();
  UITween::Kill(&object);
  if (!a_fade) return Restore(a_cg, &object, a_callback);
  UITween::On(&object)
      .ToAlpha(a_cg, 0, c_fadeSeconds)
      .Call([group = Ref<FadeGroup>(a_cg), key = &object, callback = std::move(a_callback)] {
        Restore(group, key, callback);
      });
}

}  // namespace qorv
