/*
 * Helpers that act on a scene object and its children: they find a child by name and change it,
 * apply a value to the whole tree, measure it, or add sound components. Most accept a null object
 * and then do nothing, and a name that is not found is ignored as well.
 */
#include "platform/scene/GameObject_Extension.h"

#include "engine/content/TreePath.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/sound/SoundComponents.h"
#include "engine/view/Drawn.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

void GameObject_Extension::SetChildObjectActive(const Ref<SceneObject>& a_object, std::string_view a_name,
                                                bool a_active) {
  SceneObject* found = a_object ? TreePath::FindNamed(*a_object, a_name) : nullptr;
  if (found) found->SetActive(a_active);
}

void GameObject_Extension::SetImage(const Ref<SceneObject>& a_object, std::string_view a_name, Ref<Sprite> a_sprite) {
  if (auto* image = GetComponentWithName<Picture>(a_object, a_name, true)) image->SetSprite(std::move(a_sprite));
}

void GameObject_Extension::SetLabelText(const Ref<SceneObject>& a_object, std::string_view a_name, std::string a_text) {
  if (auto* label = GetComponentWithName<Label>(a_object, a_name, true)) label->SetText(std::move(a_text));
}

void GameObject_Extension::SetLayerRecursive(const Ref<SceneObject>& a_object, int a_layer) {
  if (!a_object) return;
  a_object->SetLayer(a_layer);
  for (int i = 0; i < a_object->ChildCount(); ++i) SetLayerRecursive(a_object->Child(i), a_layer);
}

// The loop tests i before lowering it: three children are visited as 2, 1, 0, and an object
// without children ends it at once.
void GameObject_Extension::SetHideFlagsRecursive(const Ref<SceneObject>& a_object, ObjectFlags a_flags) {
  if (!a_object) return;
  a_object->SetFlags(a_flags);
  for (int i = a_object->ChildCount(); i-- > 0;) SetHideFlagsRecursive(a_object->Child(i), a_flags);
}

Bounds GameObject_Extension::GetTotalBounds(const Ref<SceneObject>& a_object) {
  if (!a_object) return {};
  // Starts as a point at the object's position, which is therefore part of the result even if
  // nothing is drawn there: at x = 0 with one box from 4 to 6, the bounds reach from 0 to 6.
  // Without enabled drawn components the size stays zero.
  Bounds bounds(a_object->Position(), Vector3());
  for (const Drawn* drawn : a_object->GetAllInChildren<Drawn>()) {
    if (drawn->Enabled()) bounds.Encapsulate(drawn->Box());
  }
  return bounds;
}

// Takes the Ref by value, since the routine outlives the call that started it and a reference
// parameter could dangle after the wait.
static Routine DestroyAfterCR(Ref<SceneObject> a_object) {
  co_await NextFrame();
  Destroy(a_object);
}

void GameObject_Extension::DestroyAfter(const Ref<SceneObject>& a_object) {
  if (a_object) Runnable::Run(DestroyAfterCR(a_object), "UIUtilsDestroyAfterCoroutine");
}

SceneObject* GameObject_Extension::FindOrFindClone(const std::string& a_name) {
  SceneObject* found = Scenes::Find(a_name);
  // The exact name takes precedence; "Door(Clone)" is searched for only if there is no "Door".
  return found ? found : Scenes::Find(a_name + "(Clone)");
}

void GameObject_Extension::AddRequiredClickAudio(const Ref<SceneObject>& a_object) {
  // Reuses an existing component, so repeated calls do not add a second one.
  GetOrAddComponent<ClickSound>(a_object);
}
void GameObject_Extension::AddRequiredTriggerAudio(const Ref<SceneObject>& a_object) {
  GetOrAddComponent<EventSound>(a_object);
}
void GameObject_Extension::AddRequiredStepAudio(const Ref<SceneObject>& a_object) {
  GetOrAddComponent<StepSound>(a_object);
}

}  // namespace qorv
