// The loaded scenes and everything on them: loading, finding, counting.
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
  // At the start of the next frame the objects of the old scene end, unless they are kept, and the new ones enter.
  // An unknown name is logged and changes nothing.
  static Ref<Operation> Load(std::string a_name);
  static const std::string& ActiveName();
  static std::vector<std::string> LoadedNames();
  static Event<const std::string&> Loaded;

  // Makes the trees of a scene, anew for each load; none for an unknown name. Installed by the content layer.
  using Trees = std::vector<Ref<SceneObject>>;
  using Source = std::function<std::optional<Trees>(const std::string& a_name)>;
  static void SetSource(Source a_source);

  // Shown objects only; the oldest of several. "A/B" is B below A.
  static SceneObject* Find(std::string_view a_name);
  static SceneObject* FindTag(std::string_view a_tag);
  static std::vector<SceneObject*> AllWithTag(std::string_view a_tag);
  // Loaded components of the type on shown objects, oldest first.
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
  // For every exact type the loaded objects, components and assets, sorted by full name.
  static std::vector<Count> Census();

 private:
  friend class FrameLoop;
  static void Change();  // to the scenes that were asked for
};

}  // namespace qorv
