// Provides the deployment areas for the defence towers of the home town.
#pragma once

#include <vector>

#include "simulation/game/CoreManager.h"
#include "simulation/town/land/TowerDeploymentArea.h"

namespace qorv {

// The asset with the areas.
class TowerDeploymentManifestContainer : public TemplateObject {
  QORV_TYPE(TowerDeploymentManifestContainer, TemplateObject)
 public:
  std::vector<Ref<TowerDeploymentArea>> m_deploymentAreas;
};

class TowerDeploymentManager : public ManagerOf<TowerDeploymentManager> {
  QORV_TYPE(TowerDeploymentManager, CoreManager)
 public:
  static constexpr int32_t TOWER_DEPLOYMENT_MANIFEST_TID = 1805036150;

  class TowerDeploymentManifest : public CoreManifest {
    QORV_TYPE(TowerDeploymentManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    std::vector<Ref<TowerDeploymentArea>> DeploymentAreas;
  };

  TowerDeploymentManager();
  ~TowerDeploymentManager() override;
  void InitializeManager() override;

  Ref<TowerDeploymentManifest> Manifest;
};

}  // namespace qorv
