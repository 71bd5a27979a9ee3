// Provides the EnvironmentTemplate of each environment.
#pragma once

#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class EnvironmentTemplate;

// The asset with the templates.
class EnvironmentManifestContainer : public TemplateObject {
  QORV_TYPE(EnvironmentManifestContainer, TemplateObject)
 public:
  EnvironmentManifestContainer();
  ~EnvironmentManifestContainer() override;
  std::vector<Ref<EnvironmentTemplate>> EnvironmentTemplates;
};

class EnvironmentManager : public ManagerOf<EnvironmentManager> {
  QORV_TYPE(EnvironmentManager, CoreManager)
 public:
  static constexpr int32_t ENVIRONMENT_MANIFEST_TID = 627612089;

  class EnvironmentManifest : public CoreManifest {
    QORV_TYPE(EnvironmentManifest, CoreManifest)
   public:
    EnvironmentManifest();
    ~EnvironmentManifest() override;
    bool InitFromAsset(TemplateObject* a_asset) override;
    std::vector<Ref<EnvironmentTemplate>> EnvironmentTemplates;
  };

  EnvironmentManager();
  ~EnvironmentManager() override;
  void InitializeManager() override;

  EnvironmentTemplate* FindEnvironmentTemplate(Enums::ENVITYPE a_type) const;  // may return null

  Ref<EnvironmentManifest> Manifest;
};

}  // namespace qorv
