// A player's profile: the own one at once, another player's as soon as the server tells it.
#pragma once

#include "data/Outfit.h"
#include "ui/UILogic.h"

class ShowItemBaseMono;
class ItemProMono;
class SkillInfoMono;
class TryOn;

// A piece of clothing and what it improves.
class PersonPieceMono : public UIMonoBase {
 public:
  Ref<ShowItemBaseMono> mItem;
  std::vector<Ref<ItemProMono>> mGives;
  FIELDS_AFTER(UIMonoBase, mItem, mGives)
  void Show(int itemId);
};

class PersonUIMono : public UIMonoBase {
 public:
  Ref<SceneObject> Top, Bottom, OtherBg;  // what comes in when it opens
  Ref<UIWrapper> mBg, Back, ChangeName, Tichu, Friend, mTitleLookBtn, mTalentBtn;
  Ref<TryOn> ModelImg;
  Ref<Text> Name, GameID, Level;
  Ref<Image> Rank, mTitleIcon;
  Ref<Text> mTitleName;
  Ref<ShowItemBaseMono> mWeapon;
  Ref<Text> WuqiName;
  std::vector<Ref<ItemProMono>> mProList;
  std::vector<Ref<SkillInfoMono>> mSkillList;
  std::vector<Ref<PersonPieceMono>> mPieces;  // head, top, shoes, back
  FIELDS_AFTER(UIMonoBase, Top, Bottom, OtherBg, mBg, Back, ChangeName, Tichu, Friend, mTitleLookBtn, mTalentBtn,
               ModelImg, Name, GameID, Level, Rank, mTitleIcon, mTitleName, mWeapon, WuqiName, mProList, mSkillList,
               mPieces)
};

class PersonUI : public UISingletonMono<PersonUI, PersonUIMono> {
 public:
  PersonUI() { UIType = UITypes::界面; }
  static void Show(int roleId);  // 0: the own one
  void OnStarted() override;
  void CloseAnimation(std::function<void()> callBack) override;

 private:
  void OpenAnimator() const;
  struct Profile {
    RoleBaseInfo person;
    UserEquipeds worn;
    int title = 0;
  };
  static Profile OwnProfile();
  void UpdateProperty(const Profile& profile);
  void RefreshTitleUI(int title);
  void ShowButtons();
  void Kicks(std::function<void(class OnReply)> kick);
  void Rename();

  int roleId = 0;
};
