#include "simulation/town/land/EnvironmentManager.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/town/land/EnvironmentTemplate.h"

namespace qorv {

QORV_DESCRIBE(EnvironmentManifestContainer) {
  QORV_FIELDS(EnvironmentTemplates);
}
QORV_DESCRIBE(EnvironmentManager) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(EnvironmentManager::EnvironmentManifest) {
  type.In<EnvironmentManager>();
  QORV_FIELDS(EnvironmentTemplates);
}

EnvironmentManifestContainer::EnvironmentManifestContainer() = default;
EnvironmentManifestContainer::~EnvironmentManifestContainer() = default;
EnvironmentManager::EnvironmentManifest::EnvironmentManifest() = default;
EnvironmentManager::EnvironmentManifest::~EnvironmentManifest() = default;

bool EnvironmentManager::EnvironmentManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<EnvironmentManifestContainer>(a_asset);
  if (!container) return false;
  EnvironmentTemplates = container->EnvironmentTemplates;
  return true;
}

EnvironmentManager::EnvironmentManager() {
  InitializeManager();
}
EnvironmentManager::~EnvironmentManager() = default;

void EnvironmentManager::InitializeManager() {
  Manifest = LoadManifestJSON<EnvironmentManifest>(ENVIRONMENT_MANIFEST_TID);
}

EnvironmentTemplate* EnvironmentManager::FindEnvironmentTemplate(Enums::ENVITYPE a_type) const {
  if (!Manifest) return nullptr;
  const auto& templates = Manifest->EnvironmentTemplates;
  const auto found =
      std::ranges::find(templates, a_type, [](const auto& a_template) { return a_template->EnvironmentType; });
  return found == templates.end() ? nullptr : found->Get();
}

}  // namespace qorv
