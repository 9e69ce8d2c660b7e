// The screen over every change of scene. It stays until the new scene is ready and closes it.
#pragma once

#include <map>

#include "core/GameEnums.h"
#include "engine/scene/tween.h"
#include "ui/UILogic.h"

class Bundle;
class BundleRequest;
class RawImage;
class Text;

class LoadingMono : public UIMonoBase {
 public:
  Ref<Rect> mFill;  // rises with the progress
  Ref<RawImage> mFillImage;
  Ref<Text> mTips;
  FIELDS_AFTER(UIMonoBase, mFill, mFillImage, mTips)
};

class Loading : public UISingletonMono<Loading, LoadingMono> {
 public:
  // `mapName`: "bundle.scene", ignored on the way back to the login. `LoadedCallBack` clears the old scene's windows,
  // as soon as this one covers them.
  static void Show(std::function<void()> LoadedCallBack, const std::string& mapName, LoadingType ltp);
  static bool LeadsToFight(LoadingType ltp) { return ltp == LoadingType::进入战斗 || ltp == LoadingType::UGC战斗; }
  static void Finish();  // the new scene is ready

  // Scenes whose bundle stays in memory after the first visit.
  static bool IsDontRemove(std::string_view abundleName);
  static void RemoveAsset(const std::string& abundleName);
  static inline std::map<std::string, std::shared_ptr<Bundle>, std::less<>> SceneAssetbundle;
  static inline std::string lastMapName;  // where the latest change leads

  LoadingType ltp{};
  float process = 0;  // 0..0.99
  void OnLoadingScene(const BundleRequest& request);

  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 protected:
  void ResetBgSize() override;

 private:
  void Begin(const std::function<void()>& cleanUp);
  void PrepareFight();
  static Routine WaitSceneOk();
  static Routine LoadScene(std::string mapName);
  static void Failed(const std::string& mapName);
  bool isSceneLoading = false;
  float time = 0;  // until the next tip
  Tween fillTw;
};

// The variants of a map's layout: the fight keeps one of them.
class ProgramModel : public Component {
 public:
  std::string ProgramStr;
  std::vector<Ref<SceneObject>> ProgramObjList;
  FIELDS(ProgramStr, ProgramObjList)
};
class ScenesProgram : public Component {
 public:
  static inline Ref<ScenesProgram> Instance;  // of the newest scene
  std::vector<Ref<ProgramModel>> ProgramList;
  Ref<ProgramModel> pm;  // the one that is shown

  void ShowProgram(std::string_view ProgramStr);
  void OnCreated() override { Instance = this; }
  FIELDS(ProgramList)
};
