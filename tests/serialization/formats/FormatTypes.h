// Classes and assets for the tests of the list formats.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/scene/SceneObject.h"
#include "foundation/math/Vectors.h"
#include "serialization/formats/SerializedList.h"
#include "serialization/ports/AssetPort.h"

namespace qorv {

class LMEntry : public Object {
  QORV_TYPE(LMEntry, Object)
 public:
  LMEntry() = default;
  LMEntry(std::string a_ap, std::string a_nm) : ap(std::move(a_ap)), nm(std::move(a_nm)) {}
  std::string ap, nm;
};

class LMList : public Object {
  QORV_TYPE(LMList, Object)
 public:
  std::vector<Ref<LMEntry>> items;
};

// A structure without a text form, which is stored field by field.
struct Cost {
  QORV_STRUCT(Cost)
  int amount = 0;
};

// Has a field of each kind.
class Sample : public Object {
  QORV_TYPE(Sample, Object)
 public:
  void OnPreLoad() { calls += "preload "; }
  void OnPostLoad() { calls += "postload "; }
  void OnPreSave() { calls += "presave "; }
  void OnPostSave() { calls += "postsave "; }

  int number = 7;
  std::string text = "made";
  std::optional<float> share;
  Vector2 place;
  Cost cost;
  std::vector<int> numbers{1};
  std::vector<Ref<Object>> objects;
  Ref<Sample> inner;
  Ref<Asset> asset;
  SerializedList amounts{TypeOf<int>()};
  int left = 5;  // marked with PF_NONE: not saved
  std::string calls;
};

class DerivedSample : public Sample {
  QORV_TYPE(DerivedSample, Sample)
 public:
  int number = 70;  // hides the field of the base class
  int Extra = 1;
};

// A component whose target is stored by name.
class Mover : public Component {
  QORV_TYPE(Mover, Component)
 public:
  Mover() = default;
  Ref<SceneObject> target;
  int speed = 1;
};

class Emblem : public Asset {
  QORV_TYPE(Emblem, Asset)
 public:
  Emblem() = default;
};

// Provides assets while this object exists. The template id of `picture` is 1234567.
class TestAssets : public AssetPort {
 public:
  const Installation installed{*this};

  int GetTIDFromObject(const EngineObject& a_object) override { return &a_object == picture.Get() ? 1234567 : 0; }
  int FindIDByObjectName(const std::string& a_name) override { return a_name == "named" ? 77 : 0; }
  Ref<EngineObject> LoadAsset(int a_id) override {
    asked.push_back(a_id);
    return a_id == 1234567 ? picture : nullptr;
  }
  std::optional<std::string> LoadText(const std::string& a_asset) override {
    const auto found = texts.find(a_asset);
    return found == texts.end() ? std::nullopt : std::optional(found->second);
  }
  bool BundlesEnabled() override { return true; }

  Ref<Emblem> picture = New<Emblem>();
  std::vector<int> asked;
  std::map<std::string, std::string> texts;
};

}  // namespace qorv
