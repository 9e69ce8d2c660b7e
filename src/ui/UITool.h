// What windows of all kinds ask for: nodes that may be gone, progress of tasks, ways to other screens, the player's
// belongings, characters. The families lie in files of their own: UITool*.cpp.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/maths.h"
#include "engine/base/ref.h"

class Component;
class Image;
class InputField;
class Json;
class PlayerControllerManager;
class RawImage;
class RoomUserInfo;
class Routine;
class SceneObject;
class Text;
class Texture;
class UIWrapper;
enum class FunctionType : int32_t;
struct AchieveBase;
struct ActivityCondition;
struct Attribute;
struct CharacterLook;
struct Item;
struct Reply;
struct RoleInfo;
struct Sprite;

class UITool {
 public:
  // Nodes. Nothing happens when the node is gone.
  static void SetObjectEnable(Ref<Component> component, bool enable);
  static void BinkClick(Ref<SceneObject> node, std::function<void()> callBack, bool isNeedAudio = true,
                        bool isAdd = false);
  static void BinkClick(Ref<Component> component, std::function<void()> callBack, bool isNeedAudio = true);
  static void BinkEndEditListener(Ref<InputField> field, std::function<void(const std::string&)> callBack);
  static void SetLabText(Ref<UIWrapper> node, std::string_view text);
  static void SetLabText(Ref<Text> label, std::string_view text);
  static void SetLabText(Ref<InputField> field, std::string_view text);
  static void SetScrolledText(Ref<Text> label, std::string_view text);  // the sheet that scrolls is as long as it
  static void SetGameObjectActive(Ref<UIWrapper> node, bool isShow);    // a full-screen window also in the stack
  static void SetGameObjectActive(Ref<SceneObject> object, bool isShow);
  static void SetGameObjectActive(Ref<Component> component, bool isShow);
  static void SetObjPerent(Ref<SceneObject> child, Ref<SceneObject> parent);  // it stays where it is in the world
  static void SetGameObjectPosition(Ref<SceneObject> object, const Vec3& position);
  static void SetGameObjectLocalPosition(Ref<SceneObject> object, const Vec3& position);
  static void SetIconSprite(Ref<UIWrapper> node, std::shared_ptr<Sprite> sprite);
  static void SetIconSprite(Ref<Image> image, std::shared_ptr<Sprite> sprite);
  static void SetRawImage(Ref<UIWrapper> node, std::shared_ptr<Texture> texture);
  static void SetRawImage(Ref<RawImage> image, std::shared_ptr<Texture> texture);
  static void SetImageFillAmount(Ref<Image> image, float v);

  static std::vector<Json> JsonToArray(std::string_view text);  // one object or several
  // For requests to join a team: says why it failed, and goes back to the lobby from elsewhere.
  static void JoinTeamFaild(const Reply& reply);
  static void LoadAdAssetBandle(std::function<void()> callBack);  // the pictures of the adverts

  // Progress of tasks, achievements and events; conditions as RewardRows.h tells
  static int GetConditionCurNum(std::string_view vCondition, int vDataType, int ActConditionId = 0);
  static int GetConditionTargetNum(std::string_view vCondition, int vDataType = 0);  // the same for all of them
  static int GetAchieveConditionCurNum(const AchieveBase& vData);
  static int GetAchieveConditionTargetNum(const AchieveBase& vData);
  static int GetActivityCurNumber(const ActivityCondition& vData);
  static int GetActivityTargetNumber(const ActivityCondition& vData);
  static std::array<std::string, 3> GetAchieveConditionTargetDecs(const AchieveBase& vData);  // now, aim, description
  static bool GetAchieveIsHasGet(const AchieveBase& vData);                                   // its reward was taken
  static bool IsInChongjiChongjiesai();  // the race for levels is on, or just over

  // Ways to other screens. The bool ones are false when the player was told why not.
  static bool GetGotoByFunctionType(FunctionType it, std::string_view param = {});
  static void GotoMode(int style);                                  // where one fights so today
  static bool GetGoto(const Item& it);                              // where an item is used or comes from
  static void GotoGetResource(int pType);                           // the player can't pay
  static int GetAchieveConditionGoto(std::string_view vCondition);  // the function that was opened, 1000, or -1

  // Belongings
  static int GetItemNumber(int itemId);
  static bool GetIsInItemList(int itemId);
  static std::vector<int> GetGradeRewardIds(std::string_view text);
  static bool GetItemIsEquip(const Item& item);
  static bool GetItemIsEquip(int subtype1);
  static bool GetItemIsDressNoSuit(const Item& item);
  static bool GetItemIsMoneyType(const Item& item);
  static bool GetItemIsMapCues(const Item& item);
  // One of what a row improves, by its number: its name, how much, and what a full bar means
  static void AttributeToShow(const Attribute& attribute, std::string_view attributeType, std::string& name,
                              float& value, float& max);
  static bool CheckCostEnough(int priceId, std::string_view price);
  // Weapon, head, top, shoes, back, footprint, suit, armour
  static std::array<int, 8> GetCharacterEquipList();
  static std::array<int, 8> GetCharacterEquipList(std::string_view equipids);
  // Which roles of this device want to see the day's fight styles: "12:0;13:1;", where 0 is yes
  static bool GetDayModelIDandIson(std::string_view dayModel);
  static std::string SetDayModelIDandIson(std::string_view oldDayModel, int id, bool ison);
  static void CheckTrinketLevelUp();
  static void CheckRenewTishi();  // asks what is to become of items that have run out
  static bool IsMonthCardVip();

  // Skills of a fighter: each goes where its kind belongs. SkillID2: a second way to attack, 0 for none.
  static void SetSkillInfo(PlayerControllerManager& pcm, int SkillID1, int SkillID2 = 0);
  static void SetJijiaSkillInfo(PlayerControllerManager& pcm, int SkillID1);  // of a mech

  // Characters
  static void ChangeEquipDTS(RoomUserInfo* seat);
  static void SetRoomUserInfo(RoomUserInfo& seat, std::string_view info, std::string_view equipIds);

  // Head portraits, into a node's picture
  static void DrawHead(Ref<UIWrapper> node, const RoleInfo& role);
  static void DrawHead(Ref<UIWrapper> node, const CharacterLook& look, std::function<void()> callBack = {});
  static void DrawHead(Ref<Image> image, const RoleInfo& role);
  static void DrawHead(Ref<Image> image, const CharacterLook& look, std::function<void()> callBack = {});

  // Battle royale: the spectator's camera, and changes of items, which the next message takes along
  static void CameraFollowByLookPlayer(Ref<SceneObject> fighter);
  static void DtsChangeItemData(int16_t vIndex, uint8_t Holder, bool Effect, bool Equiped);
  static void DtsToBackClientClock();
  static void HitRandom(int skillid, const Vec3& position);

 private:
  static Routine FollowAttacker(Ref<SceneObject> fighter);
};

class UIToolForActivity {
 public:
  static void GotoActivity(int vType);  // -1: the general one
};

// Where the counters of conditions lie.
class UIToolTaskConditionCur {
 public:
  static std::vector<std::string_view> GetConditionTargets(std::string_view vCondition);
  static std::string_view GetCounter(std::string_view vCondition);  // its name; empty: nothing counts it
  // 1 the role's, 2 the day's, 3 events, 4 the first week, 5 and 6 badge tasks, 7 to 10000000 one event, above that a
  // level's tasks. `parsed` keeps what had to be read from a text.
  static const Json& GetDataJobject(int vDataType, Json& parsed);
};
