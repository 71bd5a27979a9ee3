// The nodes of a model that effects can be attached to, identified by name or by the index of an attack's target. Other
// nodes can override them temporarily, for example those of a shield. Units and buildings have a list of these objects.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class SceneObject;

class AttachNodeInfo final : public Object {
  QORV_TYPE(AttachNodeInfo, Object)
 public:
  using List = std::vector<Ref<AttachNodeInfo>>;
  using Transforms = std::vector<Ref<SceneObject>>;

  AttachNodeInfo() = default;

  const std::string& AttachName() const { return m_attachName; }
  int32_t EffectIndex() const { return m_effectIndex; }

  // If there are several nodes, returns the one with index a_effectIndex, or else the one nearest to a_location.
  // Returns null if there is none.
  static SceneObject* GetAttachNodeFromList(const List& a_list, std::string_view a_name, int32_t a_effectIndex,
                                            const Vector3& a_location);
  static void RegisterOverrideTransforms(const List& a_list, std::string_view a_name, Transforms a_transforms);
  static void UnregisterOverrideTransforms(const List& a_list, std::string_view a_name);
  static void SetOverrideTransforms(const List& a_list, std::string_view a_name,
                                    std::optional<Transforms> a_transforms);

  // For tools that create the lists. Return true if a_list was changed.
  static bool UpdateAttachNodeInfo(List& a_list, const std::vector<std::string>& a_names, SceneObject* a_root);
  static bool UpdateAttachNodeInfo(List& a_list, const std::string& a_name, const Transforms& a_transforms);
  static bool RefreshAttachNodeInfo(List& a_list, SceneObject* a_root);
  static void GetAllTransforms(SceneObject& a_root, Transforms& a_outList);

 private:
  // Set by the .tree file.
  std::string m_attachName;  // prefix of the nodes' names
  int32_t m_effectIndex = -1;
  Transforms m_transforms;

  std::optional<Transforms> m_overrideTransforms;
};

}  // namespace qorv
