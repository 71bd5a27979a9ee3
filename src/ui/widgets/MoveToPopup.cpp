/*
 * Moves a group under another parent and later puts it back. Popup saves the group's state in
 * s_popups, reparents it and queues a tween; the end of that tween, or Remove, leads to Restore,
 * which erases the entry and applies the saved state. An entry in s_popups marks a group as shown,
 * so a second Popup neither saves nor reparents again. Meanwhile, FollowsItsPlace corrects the
 * group's position and scale when its old or new parent has moved.
 */
#include "ui/widgets/MoveToPopup.h"

#include <array>
#include <unordered_map>

#include "engine/scene/Scenes.h"
#include "engine/screen/Effects.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/SizeHint.h"
#include "foundation/types/Describe.h"
#include "platform/scene/Transform_Extension.h"
#include "ui/widgets/UITween.h"

namespace qorv {

// Added to the moved group: keeps it above its original place if that place moves, such as when the display is rotated.
class FollowsItsPlace final : public Component {
  QORV_TYPE(FollowsItsPlace, Component)
 public:
  // Null: stops following.
  void Follow(SceneObject* a_place) {
    m_place = a_place;
    if (m_place) Remember();
  }

  // Corrects the group only when one of the two parents has moved. Otherwise, the group's own
  // movement, such as an animation, is taken over by Remember as the new relative place.
  void OnLateFrame() override {
    const SceneObject* parent = Owner().Parent();
    if (!m_place || !parent || m_place->WorldScale().x == 0 || parent->WorldScale().x == 0) return;
    if (m_seen != Seen()) {
      // The world scale is to stay m_scale times that of the place: with m_scale 1, a place at 2
      // and a parent at 4, the local scale becomes 0.5.
      Owner().SetLocalScale(Vector3::One * (m_scale * m_place->WorldScale().x / parent->WorldScale().x));
      Owner().SetPosition(m_place->PointToWorld(m_at));
    }
    Remember();
  }

 private:
  using Places = std::array<decltype(Matrix4x4::elements), 2>;

  Places Seen() const { return {m_place->LocalToWorld().elements, Owner().Parent()->LocalToWorld().elements}; }
  void Remember() {
    // A place scaled to 0 cannot serve as a divisor below, so the last usable values are kept.
    if (!Owner().Parent() || m_place->WorldScale().x == 0) return;
    m_seen = Seen();
    m_at = m_place->PointToLocal(Owner().Position());
    m_scale = Owner().WorldScale().x / m_place->WorldScale().x;
  }

  Ref<SceneObject> m_place;
  Places m_seen;
  Vector3 m_at;  // relative to the original place
  float m_scale = 1;
};
QORV_DESCRIBE(FollowsItsPlace) {}

namespace {

constexpr float c_fadeSeconds = 0.25f;

// If the parent arranges its children, adds an empty object of the same size, which keeps the group's place even if its
// neighbours are moved at the same time. Otherwise, returns null.
SceneObject* AddPlaceholder(const SceneObject& a_group) {
  SceneObject* parent = a_group.Parent();
  if (!parent || !parent->Get<LayoutGroup>() || !a_group.Rect()) return nullptr;
  const Vector2 size = a_group.Rect()->Size();
  SceneObject* placeholder = SceneObject::New("Placeholder", parent);
  placeholder->SetOrder(a_group.Order());
  placeholder->SetActive(a_group.Active());
  placeholder->MakeRect().SetSizeDelta(size);
  auto* hint = placeholder->Add<SizeHint>();
  hint->SetMinimumWidth(size.x);
  hint->SetMinimumHeight(size.y);
  return placeholder;
}

struct CanvasGroupState {
  Ref<SceneObject> object;  // prevents reuse of its address, the key in s_popups
  float originalAlpha;
  bool originalInteractable;
  bool originalBlocksRaycasts;
  Ref<SceneObject> originalParent;
  Vector3 originalScale;
  int originalSiblingIndex;
  // Must stay the last member: members are initialised in this order, and the placeholder takes
  // over the group's order, which has to be read before.
  Ref<SceneObject> placeholder;

  explicit CanvasGroupState(const FadeGroup& a_group)
      : object(&a_group.Owner()),
        originalAlpha(a_group.Opacity()),
        originalInteractable(a_group.Interactive()),
        originalBlocksRaycasts(a_group.BlocksHits()),
        originalParent(a_group.Owner().Parent()),
        originalScale(a_group.Owner().LocalScale()),
        originalSiblingIndex(a_group.Owner().Order()),
        placeholder(AddPlaceholder(a_group.Owner())) {}

  void ApplyTo(FadeGroup& a_group) const {
    a_group.SetOpacity(originalAlpha);
    a_group.SetInteractive(originalInteractable);
    a_group.SetBlocksHits(originalBlocksRaycasts);
    if (auto* follower = a_group.Get<FollowsItsPlace>()) follower->Follow(nullptr);
    Transform_Extension::SetParentWorldPositionStays(&a_group.Owner(), originalParent);
    a_group.Owner().SetLocalScale(originalScale);  // animations may have changed it in the meantime
    // If siblings were added or removed in the meantime, the placeholder's order is current, while
    // the saved one is not.
    a_group.Owner().SetOrder(placeholder ? placeholder->Order() : originalSiblingIndex);
    DestroyNow(placeholder);
  }
};

std::unordered_map<const SceneObject*, CanvasGroupState> s_popups;

void Restore(const Ref<FadeGroup>& a_group, const SceneObject* a_object, const std::function<void()>& a_callback) {
  const auto found = s_popups.find(a_object);
  if (found != s_popups.end()) {
    // Copied and erased first, so that a_callback can call Popup for the same group and have its
    // state saved afresh.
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
    // A partly shown group needs only the rest of the fade: at opacity 0.6, 0.25 * 0.4 = 0.1
    // seconds.
    if (a_secsToShow != c_untilRemoved) appearTime = fadeTime * (1 - a_cg->Opacity());
  } else {
    // Saved before the opacity, parent and interactivity change below, as these are the values to
    // restore.
    s_popups.emplace(&object, CanvasGroupState(*a_cg));
    if (a_fade) a_cg->SetOpacity(0);
    SceneObject* place = a_overridePlaceholder ? a_overridePlaceholder : Scenes::FindTag("SpeechBubbleAnchor");
    const Ref<SceneObject> ownPlace = object.Parent();
    Transform_Extension::SetParentWorldPositionStays(&object, place);
    auto* follower = object.Get<FollowsItsPlace>();
    (follower ? follower : object.Add<FollowsItsPlace>())->Follow(ownPlace.Get());
    a_cg->SetInteractive(a_allowInteraction && a_cg->Interactive());
  }
  UITweenSequence& sequence = UITween::On(&object).ToAlpha(a_cg, 1, appearTime);
  // Nothing is queued to end the display, so a_callback is dropped and the group stays until
  // Remove or a later timed Popup ends it.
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
  // The entry stays in s_popups until the fade ends, so a Popup in between fades the group in
  // again without saving its half-faded state.
  UITween::On(&object)
      .ToAlpha(a_cg, 0, c_fadeSeconds)
      .Call([group = Ref<FadeGroup>(a_cg), key = &object, callback = std::move(a_callback)] {
        Restore(group, key, callback);
      });
}

}  // namespace qorv
