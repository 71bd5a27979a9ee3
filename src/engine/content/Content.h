// Finds, loads and caches assets: scene objects, settings, texts, pictures, sounds. The address of an asset is the path
// of its file below `content/resources` or `content/bundles` without the last ending, such as "Icons/hint" for
// "hint.png". Every caller gets the same object, which stays loaded until Unload or UnloadUnused. Main thread only.
//
//   Ref<Sprite> icon = Content::Load<Sprite>("Icons/hint");
//   SceneObject* hint = SceneObject::Clone(*Content::Load<SceneObject>("Common/Hint"));
//
// Classes declare which files they are loaded from with FileForm.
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
  // Loads the asset immediately. Returns null if there is none of that class at the address; assets of different
  // classes may share an address. For a component class, returns that component of the root of the tree.
  static Ref<EngineObject> Load(const TypeInfo& a_class, std::string_view a_address);
  template <class T>
  static Ref<T> Load(std::string_view a_address) {
    return As<T>(Load(T::StaticType(), a_address));
  }

  // Loads the asset in one of the next frames. The result of the operation is the same as that of Load.
  static Ref<Operation> LoadLater(const TypeInfo& a_class, std::string a_address);
  template <class T>
  static Ref<Operation> LoadLater(std::string a_address) {
    return LoadLater(T::StaticType(), std::move(a_address));
  }
  // Limits the time per frame that LoadLater may use: 2, 4, 10 or 50 ms. At least one asset is loaded per frame.
  static LoadPriority Priority();
  static void SetPriority(LoadPriority a_priority);

  // Maps template ids to the paths of their files, with the ending. Assets that were added with Add have their address
  // instead. Pictures and other files without an "id" have the hash of their address as id.
  static const std::map<int32_t, std::string>& Ids();

  // Registers an asset that was created by code, as if it had been loaded from a file.
  static void Add(std::string a_address, int32_t a_id, Ref<EngineObject> a_asset);

  // Destroys the asset, even if it is still referenced.
  static void Unload(EngineObject* a_asset);
  // Unloads all assets that are not referenced, except those that were created by code or have
  // ObjectFlags::NotUnloaded. Takes a few frames.
  static Ref<Operation> UnloadUnused();

  // Sets the folder that contains `resources`, `bundles` and `scenes`. The default is the parent of the data folder.
  static void SetFolder(std::string a_folder);

  // Loads every file of the content folder and logs all faults. Returns false if there are any. Files that cannot be
  // loaded yet because their class is missing are listed in `waiting.txt` next to `resources`. A listed file that does
  // load is reported as a fault, too.
  static bool CheckAll();
  // A rule that concerns several files. CheckAll calls it after everything is loaded, and it returns the faults.
  using CheckRule = std::vector<std::string> (*)();
  static void AddCheck(CheckRule a_rule);
  // A rule that is applied to each asset and to each tree of a scene. It returns the faults.
  using AssetRule = std::vector<std::string> (*)(const EngineObject& a_asset);
  static void AddCheck(AssetRule a_rule);

  // Resolves a reference in a content file, "@address" or "@id", given without the "@".
  static Ref<EngineObject> Resolve(const TypeInfo& a_class, std::string_view a_reference);

 private:
  friend class Bundle;
  static Ref<Operation> DoLater(std::function<Ref<EngineObject>()> a_load);
};

}  // namespace qorv
