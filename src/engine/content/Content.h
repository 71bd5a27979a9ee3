// Finds, loads and keeps what is authored in files: scene objects, settings, texts, pictures, sounds. An address is the
// path of a file below `content/resources` or `content/bundles` without its last ending: "Icons/hint" for "hint.png".
// What is loaded stays, one object for everybody, until it is unloaded. Main thread only.
//
//   Ref<Sprite> icon = Content::Load<Sprite>("Icons/hint");
//   SceneObject* hint = SceneObject::Clone(*Content::Load<SceneObject>("Common/Hint"));
//
// Classes join by saying which files they are made from: FileForm.h.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/routines/Operation.h"
#include "engine/scene/EngineObject.h"

namespace qorv {

enum class LoadPriority { Low, BelowNormal, Normal, High };
QORV_ENUM(LoadPriority)

class Content {
 public:
  // At once. None when nothing of that class lies there; several classes may share an address. A component class gives
  // the component of the tree's root.
  static Ref<EngineObject> Load(const TypeInfo& a_class, std::string_view a_address);
  template <class T>
  static Ref<T> Load(std::string_view a_address) {
    return As<T>(Load(T::StaticType(), a_address));
  }

  // In one of the next frames; the operation's result is what Load gives.
  static Ref<Operation> LoadLater(const TypeInfo& a_class, std::string a_address);
  template <class T>
  static Ref<Operation> LoadLater(std::string a_address) {
    return LoadLater(T::StaticType(), std::move(a_address));
  }
  // How much of a frame such loads may take: 2, 4, 10 or 50 ms. One is done in any case.
  static LoadPriority Priority();
  static void SetPriority(LoadPriority a_priority);

  // The paths, with their endings, of all templates by their ids.
  static const std::map<int32_t, std::string>& Ids();

  // Puts an asset that was made by code where a file would have put it.
  static void Add(std::string a_address, int32_t a_id, Ref<EngineObject> a_asset);

  // Ends it, also for those who still hold it.
  static void Unload(EngineObject* a_asset);
  // Drops what nobody but this class holds, unless it is flagged ObjectFlags::NotUnloaded. Done a few frames later.
  static Ref<Operation> UnloadUnused();

  // The folder with `resources`, `bundles` and `scenes`; the one around the data folder unless said otherwise.
  static void SetFolder(std::string a_folder);

  // Loads every file of the folder once. What is wrong with any of them is logged; false then. Files whose classes are
  // still to be written may be named in `waiting.txt` beside `resources`; one that can be read must not stand there.
  static bool CheckAll();
  // Rules about what several files say together: called by the check when all is loaded, they give what is wrong.
  using CheckRule = std::vector<std::string> (*)();
  static void JoinCheck(CheckRule a_rule);
  // Rules about a single asset or a tree of a scene.
  using AssetRule = std::vector<std::string> (*)(const EngineObject& a_asset);
  static void JoinCheck(AssetRule a_rule);

  // What "@address" or "@id" in a file means.
  static Ref<EngineObject> Refer(const TypeInfo& a_class, std::string_view a_reference);

 private:
  friend class Bundle;
  static Ref<Operation> DoLater(std::function<Ref<EngineObject>()> a_load);
};

}  // namespace qorv
