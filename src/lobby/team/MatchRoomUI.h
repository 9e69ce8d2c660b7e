// The window over the team's lobby: who is in the team, what it plays, and the way into a match. The members themselves
// stand and walk in the scene behind it.
#pragma once

#include <map>

#include "lobby/team/TeamRoom.h"
#include "ui/UILogic.h"

class ChatList;
class Image;
class InputField;
class MatchRoomPlayer;
class Tabs;
class Text;
class Toggle;
class UIWarpContent;
struct Item;
struct RoleItem;
struct TeamItemData;

class MatchRoomUIPlayerMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mHead, mOwner, mReadyImage, mWeaponBg, mFree;  // mFree: nobody has this place
  Ref<Text> mPlayerNameText;
  Ref<Image> mWeaponImage;
  FIELDS_AFTER(UIMonoBase, mHead, mOwner, mReadyImage, mWeaponBg, mFree, mPlayerNameText, mWeaponImage)
};

class MatchRoomUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mInvitBtn, mEditeBtn, mPassWordImage, mListBtn;
  Ref<Text> mRoomNameText;
  Ref<SceneObject> mRoomNumberText;
  Ref<UIWrapper> mChangeRoomInfo, mCancleBtn, mSureBtn;  // the panel for name and password
  Ref<InputField> mNameInput, mPWInput;
  Ref<Toggle> mIsPw;
  Ref<UIWarpContent> mPlayerContent;
  Ref<SceneObject> mRightParent;  // slides out of the way
  Ref<UIWrapper> mInBtn, mOutBtn;
  Ref<UIWrapper> mChatBtn, mModeBtn, mBagBtn;
  Ref<Text> mModeName;
  Ref<Image> mModeImage;
  Ref<UIWrapper> GameStartBtn, mGoImg, ReadyImg, CancleImg, MarryingImg;
  Ref<UIWrapper> MarryTime, MarryTime_time, MarryTime_close;
  Ref<Tabs> mGestures;  // alone, and with another one
  Ref<UIWarpContent> JHWarpContent;
  Ref<SceneObject> UILeftJoy1, UILeftJoy2;
  Ref<SceneObject> Names;
  Ref<ChatList> mChat;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mInvitBtn, mEditeBtn, mPassWordImage, mListBtn, mRoomNameText, mRoomNumberText,
               mChangeRoomInfo, mCancleBtn, mSureBtn, mNameInput, mPWInput, mIsPw, mPlayerContent, mRightParent, mInBtn,
               mOutBtn, mChatBtn, mModeBtn, mBagBtn, mModeName, mModeImage, GameStartBtn, mGoImg, ReadyImg, CancleImg,
               MarryingImg, MarryTime, MarryTime_time, MarryTime_close, mGestures, JHWarpContent, UILeftJoy1,
               UILeftJoy2, Names, mChat)
};

class MatchRoomUI : public UISingletonMono<MatchRoomUI, MatchRoomUIMono> {
 public:
  MatchRoomUI() { UIType = UITypes::界面; }
  static void Show(std::function<void()> opencallback = {});

  void SetLeftJoyCanMove(bool isCan);  // false: whoever holds it has to press anew

  void OnStarted() override;
  void OnLateFrame() override;
  void OnDestroyed() override;

 private:
  void TeamInfoChangeCallBack();
  void InitChatMyInfo();
  void ShowMode();
  void ShowMember(SceneObject& row, const TeamItemData& member);
  void ShowFree(SceneObject& row);
  void CheckIsOutToMain();
  void Leave();
  void OnClickModeBtn();

  // Name and password
  void BindEdit();
  void OpenEdit();
  void ShowPassword(bool on);
  void SendEdit();

  // The members in the scene
  void RefreshPlayerModel();
  void ShowName(const TeamItemData& member, const MatchRoomPlayer& avatar);

  // Gestures
  void GetJHItems();
  void ShowTab(bool single);

  std::function<void()> opencallback;
  TeamRoom room;
  std::map<int, Ref<SceneObject>> NameObjList;  // by role
  std::vector<const Item*> gestures;            // of the open tab
  bool IsSingleTab = true, leaves = false, isInited = false;
};
