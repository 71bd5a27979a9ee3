#include "simulation/town/land/TowerDeploymentManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TowerDeploymentManifestContainer) {
  QORV_FIELDS(m_deploymentAreas);
}
QORV_DESCRIBE(TowerDeploymentManager) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(TowerDeploymentManager::TowerDeploymentManifest) {
  type.In<TowerDeploymentManager>();
  QORV_FIELDS(DeploymentAreas);
}

bool TowerDeploymentManager::TowerDeploymentManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<TowerDeploymentManifestContainer>(a_asset);
  if (!container) return false;
  DeploymentAreas = container->m_deploymentAreas;
  return true;
}

TowerDeploymentManager::TowerDeploymentManager() {
  InitializeManager();
}
TowerDeploymentManager::~TowerDeploymentManager() = default;

void TowerDeploymentManager::InitializeManager() {
  Manifest = LoadManifestJSON<TowerDeploymentManifest>(TOWER_DEPLOYMENT_MANIFEST_TID);
}

}  // namespace qorv
