// A part of the content check (Content::CheckAll). Checks that all sounds exist that content refers to, and that every
// button with a press animation has a click sound.
#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "client/sound/SoundGroup.h"
#include "engine/content/Content.h"
#include "engine/content/TreePath.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/sound/MixerBank.h"
#include "engine/sound/SoundComponents.h"
#include "foundation/types/ObjectList.h"
#include "foundation/types/TypeInfo.h"
#include "foundation/types/Value.h"

namespace qorv {

namespace {

// Text fields that name a sound of the global bank.
const std::set<std::string> c_names = {"BuildingRenderBehavior.m_stopSFXOnDeath",
                                       "ClickSound.group",
                                       "ClickSound.press",
                                       "Ducked.group",
                                       "PresentationEffectInfo.m_soundInfo",
                                       "RecoveryTimer.m_warningSoundGroup",
                                       "TownClientManager.m_powerAvailableSound",
                                       "TownClientManager.m_selectedUnitAvailableSound",
                                       "TownClientManager.m_unitAvailableSound"};

// The sound banks by template id, and the global bank with id 0. Null if a bank cannot be loaded. Only filled during
// Content::CheckAll.
std::map<int32_t, Ref<SceneObject>> s_banks;

// Also returns true if the bank cannot be loaded, which is reported for its own file.
bool HasGroup(const std::string& a_group, int32_t a_bank) {
  // try_emplace adds an entry only for an id that is not yet known, so each bank is resolved once
  // until the map is cleared. A failed load stays in the map as null and is not tried again.
  const auto [known, isNew] = s_banks.try_emplace(a_bank);
  if (isNew) {
    const std::string address = a_bank != 0 ? std::to_string(a_bank) : "Audio/Sounds";
    known->second = As<SceneObject>(Content::Resolve(SceneObject::StaticType(), address));
  }
  if (!known->second) return true;
  const MixerBank* bank = known->second->Get<MixerBank>();
  // An object without a MixerBank has no groups, so every name looked up in it is reported as
  // missing.
  return bank && std::ranges::find(bank->groups, a_group, &MixerGroupData::name) != bank->groups.end();
}

// Collects the faults of one asset. CheckTree walks the scene objects and CheckFields the
// described fields of a type. Check and CheckObject descend into structures, lists and referenced
// objects until a SoundGroup or a field listed in c_names yields a name, which CheckName then
// looks up.
class SoundCheck {
 public:
  void CheckTree(const SceneObject& a_object) {
    const Button* button = a_object.Get<Button>();
    if (button && ShrinksWhenPressed(*button) && !a_object.Get<ClickSound>()) {
      faults.push_back(TreePath::Of(a_object) + ": the Button has no ClickSound");
    }
    for (const Ref<Component>& component : a_object.Components()) {
      CheckFields(component->Type(), component.Get(), TreePath::Of(a_object) + ": " + component->Type().Name());
    }
    for (int i = 0; i < a_object.ChildCount(); ++i) CheckTree(*a_object.Child(i));
  }

  void CheckFields(const TypeInfo& a_type, const void* a_address, const std::string& a_place) {
    for (const FieldInfo* field : a_type.AllFields()) {
      const void* address = field->Address(a_address);
      if (!address) continue;
      const std::string place = a_place + "." + field->Name();
      // The key uses the type that declares the field, not the type being checked, so an inherited
      // field is also found in a subclass. Only fields stored as std::string may be listed in
      // c_names, because the cast below does not test the type.
      if (c_names.contains(field->Declaring().Name() + "." + field->Name())) {
        CheckName(*static_cast<const std::string*>(address), 0, place);
      } else {
        Check(field->Stored(), address, place);
      }
    }
  }

  std::vector<std::string> faults;

 private:
  // Reads the size through the type description, so the field must stay described under the name
  // "pressedSize". A size of exactly 1 means that the button has no press animation.
  static bool ShrinksWhenPressed(const Button& a_button) {
    static const FieldInfo& size = *Button::StaticType().FindField("pressedSize");
    return size.Get(&a_button).To<float>() != 1;
  }

  // Chooses by the kind of the stored type. Structures and class objects lie directly at the
  // address, a reference must be followed first, and a list is checked element by element. Other
  // kinds, such as numbers, are ignored.
  void Check(const TypeInfo& a_type, const void* a_address, const std::string& a_place) {
    if (a_type.Kind() == TypeKind::Structure) {
      CheckFields(a_type, a_address, a_place);
    } else if (a_type.Kind() == TypeKind::Class) {
      CheckObject(*static_cast<const Object*>(a_address), a_place);
    } else if (a_type.Kind() == TypeKind::Reference) {
      const Value object(a_type, a_address);
      if (object.GetObject()) CheckObject(*object.GetObject(), a_place);
    } else if (a_type.Kind() == TypeKind::List) {
      // The const_cast is there because the accessor takes a non-const pointer; the list is only
      // read. The third element of a list is reported with "[2]" after its place.
      for (size_t i = 0; i < a_type.List().count(a_address); ++i) {
        Check(a_type.Element(), a_type.List().at(const_cast<void*>(a_address), i), fmt::format("{}[{}]", a_place, i));
      }
    }
  }

  void CheckObject(const Object& a_object, const std::string& a_place) {
    if (a_object.Type().Is(EngineObject::StaticType())) return;  // other assets are checked separately
    // Must be tested before the general case, since a name can only be judged together with its
    // bank. Walking the fields one by one would lose that connection.
    if (const auto* sound = dynamic_cast<const SoundGroup*>(&a_object)) {
      CheckName(sound->GroupName(), sound->BankID(), a_place);
    } else if (auto* list = dynamic_cast<ObjectList*>(const_cast<Object*>(&a_object))) {
      for (size_t i = 0; i < list->Count(); ++i) {
        const Value item = list->At(i);
        if (item.GetObject()) CheckObject(*item.GetObject(), fmt::format("{}[{}]", a_place, i));
      }
    } else {
      CheckFields(a_object.Type(), &a_object, a_place);
    }
  }

  void CheckName(const std::string& a_group, int32_t a_bank, const std::string& a_place) {
    // An empty name is valid and means that no sound is played.
    if (a_group.empty() || HasGroup(a_group, a_bank)) return;
    faults.push_back(a_place + ": there is no sound " + a_group);
  }
};

// The initializer runs at program start and registers the checks without a call from elsewhere.
// The variable exists only to trigger it.
[[maybe_unused]] const bool s_registered = [] {
  Content::AddCheck([](const EngineObject& a_asset) {
    SoundCheck check;
    if (const auto* tree = dynamic_cast<const SceneObject*>(&a_asset)) {
      check.CheckTree(*tree);
    } else {
      check.CheckFields(a_asset.Type(), &a_asset, a_asset.Type().Name());
    }
    // A member of a local variable is not moved implicitly on return, so without std::move the
    // list would be copied.
    return std::move(check.faults);
  });
  // This check reports nothing. It releases the cached banks, so that a later run loads them
  // afresh.
  Content::AddCheck([]() -> std::vector<std::string> {
    s_banks.clear();
    return {};
  });
  return true;
}();

}  // namespace

}  // namespace qorv
