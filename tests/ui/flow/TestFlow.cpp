/*
 * Builds the scene in which the flow tests run. The constructor loads the fight, creates the
 * client, installs the fight as its game, adds the canvas and the loading screen, and creates the
 * flow last, when all of these exist. AddTemplate later makes further screens available through
 * the settings.
 */
#include "tests/ui/flow/TestFlow.h"

#include "engine/content/Content.h"
#include "engine/content/TemplateObject.h"
#include "localisation/LocSettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {

// A screen without an animator, which is fully open in the frame in which it is opened.
static UIPrefab* OpenPlainScreen(int32_t) {
  return SceneObject::New("LoadingScreen")->Add<UIPrefab>();
}

// The fight is loaded before the client is created, so there may be no client yet; the result is
// null then.
const LocSettings* TestFlow::Fight::Texts() const {
  const QorvSimClient* client = QorvSimClient::Instance();
  return client ? client->LocSettings().Get() : nullptr;
}

TestFlow::TestFlow() {
  fight.Load();

  SceneObject* root = SceneObject::New("Client");
  // The client stays inactive until its settings are in place, and is activated with them.
  root->SetActive(false);
  client = root->Add<QorvSimClient>();
  client->GameInitialized = true;
  Set(*client, "m_uiSettings", screens);
  root->SetActive(true);
  m_game.emplace(fight);  // replaces the client's own game

  Content::SetFolder("content");
  SceneObject::Clone(*Content::Load<SceneObject>("UI/Base/MainUICanvas"));

  // Set before the loading screen is added, and again for each TestFlow, so a hook installed by an
  // earlier test does not remain.
  UIManager::OnInstantiateUIPrefab = &OpenPlainScreen;
  LoadingScreen::Add(0, 1);
  flow = SceneObject::New("Flow")->Add<QorvUICentralizer>();
}

void TestFlow::AddTemplate(const Ref<SceneObject>& a_screen, const char* a_setting) {
  // The same id goes into the template and the settings field, which is how the two are linked.
  // The first id is 9001.
  const int32_t id = ++m_lastTID;
  Set(*a_screen->Add<TemplateID>(), "m_tid", tid(id));
  // The template exists only in memory, so it must stay in the cache; there is no asset file to
  // load it from again.
  AssetCacher::Get().AddToCache(a_screen.Get(), FlushMethod::NeverFlush);
  Set(*screens, a_setting, id);
}

}  // namespace qorv
