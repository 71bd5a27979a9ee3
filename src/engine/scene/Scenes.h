// Loads scenes, and finds and counts the objects in them.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/events/Event.h"

namespace qorv {

class Operation;

class Scenes {
 public:
  // Changes to another scene at the start of the next frame. The objects of the old scene are destroyed, except those
  // with KeepAcrossScenes. An unknown name is logged and has no effect.
  static Ref<Operation> Load(std::string a_name);
  static const std::string& ActiveName();
  static std::vector<std::string> LoadedNames();
  static Event<const std::string&> Loaded;

  // Creates the trees of a scene each time it is loaded. Returns std::nullopt for an unknown name. Set by Content.
  using Trees = std::vector<Ref<SceneObject>>;
  using Source = std::function<std::optional<Trees>(const std::string& a_name)>;
  static void SetSource(Source a_source);

  // Finds shown objects only. If there are several, returns the oldest. "A/B" finds B below A.
  static SceneObject* Find(std::string_view a_name);
  static SceneObject* FindTag(std::string_view a_tag);
  static std::vector<SceneObject*> AllWithTag(std::string_view a_tag);
  // Returns the components of the type on shown objects, oldest first.
  static std::vector<Component*> All(const TypeInfo& a_type);
  template <class T>
  static std::vector<T*> All() {
    std::vector<T*> result;
    for (Component* component : All(T::StaticType())) result.push_back(dynamic_cast<T*>(component));
    return result;
  }
  static std::vector<SceneObject*> Roots();

  struct Count {
    const TypeInfo* type;
    size_t number;
    size_t bytes;
  };
  // Counts the existing objects, components and assets of each exact type, sorted by full type name.
  static std::vector<Count> CountObjects();

 private:
  friend class FrameLoop;
  static void Change();  // performs the requested changes; called at the start of a frame
};

}  // namespace qorv
