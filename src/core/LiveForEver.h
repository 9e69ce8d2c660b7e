// The root object: starts the client, and holds what outlives every scene.
#pragma once

#include <memory>
#include <span>
#include <string>

#include "core/GameEnums.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"

class AudioSource;
class Bundle;
class CameraFlowFighting;
class LoginData;

class LiveForEver : public Component {
 public:
  static inline Ref<LiveForEver> Instance;
  static Ref<SceneObject> Root() { return Instance->Object(); }
  // Makes the root object with everything that stays: canvas, camera, loaders, sources of sound.
  static void Make();

  static inline float progress = 0;              // of the start; full at 1
  static inline std::string LoadMsg;             // what is being done
  static std::shared_ptr<LoginData> GLoginData;  // null until the passport server answered
  static inline int SelectServerID = 1;
  static inline bool isDownLoadResource = false;    // files are brought up to date first
  static inline bool isNeedCheckTableData = false;  // without that, the tables alone are; set after Make
  static inline HotFixLuaScriptsFrom hotFixLuaScriptsFrom = HotFixLuaScriptsFrom::AssetLoad;
  static inline bool isShowPwd = false;        // the login's choice, for this run
  static inline bool IsChangeAccount = false;  // a channel switched the account; the login goes on by itself
  static inline std::string accountMsg;        // what it said

  static inline Ref<CameraFlowFighting> CameraFlow;  // on the main camera, in fights and in the walkable city

  Ref<::AudioSource> MusicSource, AudioSource;  // for music, and for effects
  Ref<SceneObject> NameAndTitles;               // name plates of fighters
  Ref<SceneObject> ScreenChats;                 // chat lines that cross the screen

  // The start, in its order. It asks where the servers are, brings files up to date, loads what every part of the game
  // uses, and opens the login.
  void LoadLoginData(int serverID);
  void InitData();
  void StartLoadNew();         // after the update
  void DoLoadDataResources();  // without one: the tables first
  void DoLoadResources();
  void OnLoadTableAndLuaFinished();
  void OnLoadResourcesFinished();

  // Bundles that no start reads by itself: whoever does hands them over.
  void OnLoadMonster(const std::shared_ptr<Bundle>& bundle);
  void OnLoadAdImage(const std::shared_ptr<Bundle>& bundle);
  void OnLoadIcon(const std::shared_ptr<Bundle>& bundle);
  void OnLoadEquips(const std::shared_ptr<Bundle>& bundle);
  void OnLoadClothes(const std::shared_ptr<Bundle>& bundle);
  void OnLoadShoes(const std::shared_ptr<Bundle>& bundle);
  void OnLoadMapCollder(const std::shared_ptr<Bundle>& bundle);
  void OnLoadPendants(const std::shared_ptr<Bundle>& bundle);
  void OnLoadUGCItems(const std::shared_ptr<Bundle>& bundle);
  void OnLoadUGCItemsLightMap(const std::shared_ptr<Bundle>& bundle);

  static bool GetIsContainsRs(const std::string& path);  // whether that file was downloaded
  static void AskToQuit();
  void ChangeAccount(const std::string& message);
  void DoAD();            // for developers: a button that plays an advert
  void RandomRoomType();  // empty until a script replaces it

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnPaused() override;
  void OnResumed() override;
  void OnDestroyed() override;

 private:
  Routine WWWLoginData();
  Routine WatiLoginData();

  // The update tells these.
  void CheckVersion(int compared, int count);
  void CheckVersionOver();
  void UpdateDataProgress(int number, int count, const std::string& key, float done);
  void UpdateDataOver();
  void LoadError(const std::string& file);

  // Whether the resource host has newer tables, by its stamp.
  Routine LoadDataVersion();
  void NoFindDataVersion();
  void StartDownloadData(const std::string& dataversiontime);
  Routine StartDownLoadDataResource(bool isDownload, std::string dataversiontime);

  // A bundle that every part of the game uses, and who takes it; null when there is none.
  struct CoreBundle;
  static std::span<const CoreBundle> CoreBundles();
  Routine LoadQueueBoth(std::span<const CoreBundle> queue, void (LiveForEver::*finish)());
  void GetRs();
  void OnLoadDataAllInOne(const std::shared_ptr<Bundle>& bundle);
  void OnLoadAtlas(const std::shared_ptr<Bundle>& bundle);
  void OnLoadController(const std::shared_ptr<Bundle>& bundle);
  void OnLoadPaintTextures(const std::shared_ptr<Bundle>& bundle);
  void OnLoadTires(const std::shared_ptr<Bundle>& bundle);
  void OnLoadExternalBehavior(const std::shared_ptr<Bundle>& bundle);
  void OnLoadLuaScripts(const std::shared_ptr<Bundle>& bundle);
  Routine LoadAllSound();

  Routine PlayTitleMusic();
  Routine WaitLoginUI();
  Routine WaitChangeAccount();
  Routine Xiao7WaitChangeAccount();

  std::string LoginDataUrl, localResourceUrl, dataResourceUrl;
  bool first = true;  // the title music was not asked for yet
};
