#include "ui/base/ClientScene.h"

#include <gtest/gtest.h>

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "engine/content/Content.h"
#include "engine/content/TreePath.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "foundation/types/TypeInfo.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"

namespace qorv {

static SceneObject* Find(const Component& a_screen, const char* a_path) {
  return As<SceneObject>(TreePath::Find(a_screen.Owner(), std::string("#") + a_path, SceneObject::StaticType()));
}

ClientScene::ClientScene() {
  Content::SetFolder("content");
  AssetCacher::Instance();  // pools load through it
  canvas = SceneObject::Clone(*Content::Load<SceneObject>("UI/Base/MainUICanvas"))->Get<MainUICanvas>();

  SceneObject* root = SceneObject::New("Client");
  root->SetActive(false);
  client = root->Add<QorvSimClient>();
  client->GameInitialized = true;
  const auto set = [&](const char* a_field, const Ref<Object>& a_value) {
    QorvSimClient::StaticType().FindField(a_field)->Set(client, Value(a_value));
  };
  set("m_uiSettings", Content::Load<QorvUISettings>("Settings/Screens"));
  set("m_locSettings", New<LocSettings>());
  input = root->Add<InputManager>();
  root->SetActive(true);
  TestClock::Frames(1);
}

void ClientScene::Press(const Component& a_screen, const char* a_path) {
  SceneObject* object = Find(a_screen, a_path);
  Button* button = object && object->Shown() ? object->Get<Button>() : nullptr;
  ASSERT_TRUE(button && button->Usable()) << a_path;
  button->onClick.Raise();
}

std::string ClientScene::Text(const Component& a_screen, const char* a_path) {
  SceneObject* object = Find(a_screen, a_path);
  const Label* label = object && object->Shown() ? object->Get<Label>() : nullptr;
  return label ? label->Text() : "";
}

}  // namespace qorv
