#include "ui/offers/RotatingDMTag.h"

#include "engine/content/ContentCheck.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/safes/DMBoosterManager.h"
#include "store/offers/DMOfferSettings.h"

namespace qorv {

QORV_DESCRIBE(RotatingDMTag) {
  QORV_FIELDS(m_tagText);
  type.Method("Animator_ChangeTagText", &Self::Animator_ChangeTagText).With(New<AwaitedCall>());
}

RotatingDMTag::RotatingDMTag() = default;
RotatingDMTag::~RotatingDMTag() = default;

void RotatingDMTag::Init(const DMBoosterTemplate& a_template) {
  m_bulletPts.clear();
  m_bulletPtIDX = 0;
  if (a_template.m_earlyAccess) {
    LocalizationText* text = DMOfferSettings::Current()->EarlyAccessText();
    if (text) m_bulletPts.push_back(text->Text());
  } else {
    for (const Ref<LocalizationText>& text : a_template.m_bulletPts) {
      if (text) m_bulletPts.push_back(text->Text());
    }
  }
  if (m_bulletPts.empty()) return;
  Owner().SetActive(true);
  Show();
}

void RotatingDMTag::Animator_ChangeTagText() {
  if (m_bulletPts.empty()) return;
  m_bulletPtIDX = (m_bulletPtIDX + 1) % m_bulletPts.size();
  Show();
}

void RotatingDMTag::Show() {
  if (m_tagText) m_tagText->SetText(m_bulletPts[m_bulletPtIDX]);
}

}  // namespace qorv
