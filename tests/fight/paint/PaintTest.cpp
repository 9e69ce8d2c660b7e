/*
 * Tests the path of ink from an attack to the picture on the map, and what is made of that
 * picture: points, lists of stamps, text for the cloud and the final tally. SetUp gives each test
 * a painted map and two fighters, and Shoot sends a single hit through QXFightRange. Attacks only
 * queue their stamps, so a test has to run frames before it reads pixels. The last tests check
 * hardly anything themselves; they make pictures to be looked at.
 */
#include "core/SettingUtil.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/assets/templates.h"
#include "engine/net/web.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/AutoPaint.h"
#include "fight/paint/BulletInfo.h"
#include "fight/paint/LiveInFightingInstance.h"
#include "fight/paint/PaintColorController.h"
#include "fight/paint/PaintText.h"
#include "fight/paint/PhysicalSimulation.h"
#include "fight/paint/QXFight.h"
#include "fight/paint/QXFightRange.h"
#include "fight/paint/UGCMapTool.h"
#include "fight/skills/SkillMessage.h"
#include "tests/Fixture.h"
#include "tests/HostProcess.h"

namespace {

// A floor of 40 x 40 with a wall behind it and one at its left, and a fighter of each side.
class PaintTest : public ClientTest {
 protected:
  // `own` gets this client's id and becomes the main player, while `other` is someone whose client
  // is elsewhere. Several tests rest on that difference, because only the ink of `own` is painted
  // and counted here.
  void SetUp() override {
    ClientTest::SetUp();
    LoadTables();
    GameCache::PaintTexturesAssetBundle = Bundle::Open(Files::Shipped() + "/UI/PaintTextures.rs");
    RoomInfo& room = *GameCache::RoomInfo;
    room.SetMFightStyle(FightStyle::占地);
    room.LeftColor = TeamColours::GetColor(0, 0);
    room.RightColor = TeamColours::GetColor(0, 1);
    own = &AddFighter(Role::OwnId(), 1);
    other = &AddFighter(2, 2);
    GameCache::SetMainPlayer(GameCache::GetPlayerPCM(own->UserId));
    map = MakeMap();
  }

  // The seat decides everything about the side: 1 is friendly and paints red, any other is hostile
  // and paints green. Each fighter's OtherPaintColor is the SelfPaintColor of the opposite side.
  static PlayerInfo& AddFighter(int id, int seat) {
    const Ref<PlayerControllerManager> fighter = SceneObject::Make("fighter")->Add<PlayerControllerManager>();
    fighter->PlayerInfo = std::make_shared<PlayerInfo>();
    PlayerInfo& info = *fighter->PlayerInfo;
    info.SetUserId(id);
    info.Group = seat;
    info.IsMainPlayerFriendly = seat == 1;
    info.SelfPaintColor = seat == 1 ? PlayerInfo::RedPaintColor : PlayerInfo::GreenPaintColor;
    info.OtherPaintColor = seat == 1 ? PlayerInfo::GreenPaintColor : PlayerInfo::RedPaintColor;
    GameCache::RoomInfo->FightRoomUserList.push_back(std::make_shared<RoomUserInfo>());
    info.ORoomUserInfo = *GameCache::RoomInfo->FightRoomUserList.back();
    info.ORoomUserInfo->SetLoc(seat);
    GameCache::AddPlayerDic(fighter);
    return info;
  }

  // A part of the map, with its place in the paint texture: all parts share one of 60 x 60 units.
  static void Place(Mesh& map, Vec2 size, Vec3 centre, Quat turn, Vec2 corner) {
    const auto part = Mesh::Plane(size, 4);
    // Turns a place on the part into one in the shared picture. The floor has corner 1 and size
    // 40, so it reaches from 1/60 to 41/60; the walls begin at 43/60. The gap of two units keeps a
    // stamp at the rim of one part from running onto the next.
    for (const Vec2& uv : part->uv) part->uv2.push_back((corner + uv * size) / 60.0f);
    Mat4 place = glm::mat4_cast(turn);
    // The fourth column of the matrix is the shift, so the part is turned first and then moved.
    place[3] = Vec4(centre, 1);
    map.Append(*part, place);
  }
  static Ref<SceneObject> MakeMap() {
    const auto mesh = std::make_shared<Mesh>();
    Place(*mesh, {40, 40}, Vec3(0), Euler(0, 0, 0), {1, 1});
    // Eight high with its centre at 4, so it stands on the floor at z = 20. The other wall does
    // the same at x = -20.
    Place(*mesh, {40, 8}, {0, 4, 20}, Euler(-90, 0, 0), {1, 43});
    Place(*mesh, {8, 40}, {-20, 4, 0}, Euler(0, 0, -90), {43, 1});
    const Ref<SceneObject> map = SceneObject::Make("map");
    map->SetLayer(SettingUtil::floorObjectLayer);
    const Ref<MeshVisual> visual = map->Add<MeshVisual>();
    visual->mesh = mesh;
    visual->OwnMaterial().Set("_Color", Colour::Hex("#aab2c2"));
    map->Add<MeshCollider>()->SetMesh(mesh);
    // Switched off while the controller is added, so that its sizes are set before it starts with
    // the map.
    map->SetActive(false);
    const Ref<PaintColorController> paint = map->Add<PaintColorController>();
    // The tests below show a picture of 120 pixels a side: the coordinate 0.5 becomes index 60.
    // Spread over 60 units, that makes a pixel half a metre wide.
    paint->CreateWidth = paint->CreateHeight = 240;
    map->SetActive(true);
    return map;
  }

  // One shot whose bullet comes along `way` to the first thing there.
  static void Shoot(const PlayerInfo& fighter, Vec3 from, Vec3 way, int skill = 1001) {
    BulletInfo bullet;
    bullet.SkillInfo = GameCache::BaseSkills.Find(skill);
    bullet.AttackRace = Race::人;
    bullet.AttackUserID = fighter.UserId;
    // There is no flight: the ray finds the spot and the bullet is put there at once. `from` must
    // have a part of the map within 100 units along `way`.
    const Hit hit = Physics::Ray(from, way, 100, SettingUtil::floorRayLayer);
    // A failed ASSERT leaves only this helper, and the test that called it goes on.
    ASSERT_TRUE(hit);
    const Ref<SceneObject> shot = SceneObject::Make("bullet");
    shot->Place(hit.point, LookRotation(way));
    QXFightRange::FightWithBulletInfo(bullet, *shot, hit.point, hit.normal);
    shot->Destroy();
  }

  PlayerInfo *own = nullptr, *other = nullptr;
  Ref<SceneObject> map;
};

TEST_F(PaintTest, AShotColoursTheGroundAndCountsForItsPainterAlone) {
  const Hit below = Physics::Ray({3, 2, 3}, -Up, 5);
  EXPECT_TRUE(PaintColorController::PixelsAt(below)[0].isNonColor());
  Shoot(*other, {3, 2, 3}, -Up);
  // The frames give queued ink time to show; without them a bare pixel would prove nothing.
  RunFrames(2);
  EXPECT_TRUE(PaintColorController::PixelsAt(below)[0].isNonColor()) << "its own client tells where that ink lies";
  EXPECT_EQ(other->AddMoScroe, 0) << "and counts it";
  Shoot(*own, {3, 2, 3}, -Up);
  RunFrames(2);
  EXPECT_EQ(PaintColorController::PixelsAt(below)[0], (QxColor{255, 0, 0, 255}));
  const float score = own->AddMoScroe;
  EXPECT_GT(score, 0);
  // The same spot again: the pixels are red already, so the score must stay exactly as it was.
  Shoot(*own, {3, 2, 3}, -Up);
  RunFrames(2);
  EXPECT_EQ(own->AddMoScroe, score) << "nothing is won on the own ink";
}

TEST_F(PaintTest, GroundIsWorthTheSameWhateverPaintsIt) {
  constexpr float Pixel = 0.5f, Usual = 0.79f;  // metres
  const TextureController& floor = *PaintColorController::Instance->Pictures()[0];
  // Each skill has to cover more pixels than the one before it, so the order of the list matters.
  long covered = 0;
  for (const int skill : {1001, 1301, 1501}) {  // a drop, a bubble, a grenade
    // Wiped for each skill, since ground that is already red would bring no points.
    PaintColorController::Instance->ResetAllColor();
    const float before = own->AddMoScroe;
    Shoot(*own, {3, 2, 3}, -Up, skill);
    RunFrames(2);
    const std::vector<QxColor> all = floor.GetAllPiexl();
    const long pixels = std::ranges::count_if(all, [](const QxColor& pixel) { return !pixel.isNonColor(); });
    EXPECT_GT(pixels, covered) << skill;
    covered = pixels;
    // Ten pixels are 2.5 square metres, or about 4 units of 0.79 x 0.79. The points for each such
    // unit must come within 2% of `neutrality`, however large the splash is.
    const float usual = static_cast<float>(pixels) * Pixel * Pixel / (Usual * Usual);
    EXPECT_NEAR((own->AddMoScroe - before) / (usual * GameCache::FightBaseData->neutrality), 1, 0.02f) << skill;
  }
}

TEST_F(PaintTest, InkLandsOnWallsAndOnWhatWasMoved) {
  // Moved and turned after the controller was set up. Start and direction are given in the map's
  // own space, so the shot still meets the back wall.
  map->Place({5, 1, -3}, Euler(0, 30, 0));
  const Vec3 from = map->ToWorld({4, 4, 10}), way = map->ForwardAxis();
  Shoot(*own, from, way);
  RunFrames(2);
  const auto red = [&](Vec3 local) {
    const Hit hit = Physics::Ray(map->ToWorld(local), way, 20);
    return PaintColorController::PixelsAt(hit)[0].r == 255;
  };
  EXPECT_TRUE(red({4, 4, 10}));
  // Five units further along the same wall, beyond the splash.
  EXPECT_FALSE(red({9, 4, 10}));
}

TEST_F(PaintTest, AMapOfPartsTakesInkAcrossItsJoints) {
  // Gone at once, because the old floor lies at the same height and would catch the rays meant for
  // the new one.
  map->DestroyNow();
  const auto parts = Templates::Parse(R"(
    <object name="map">
      <shape shape="box" size="10,1,10" place="-5,-0.5,0" colour="#ff0000" layer="11"><component class="MeshCollider"/></shape>
      <shape shape="box" size="10,1,10" place="5,-0.5,0" layer="11"><component class="MeshCollider"/></shape>
      <shape shape="box" size="1,4,10" place="10.5,2,0" layer="11"><component class="MeshCollider"/></shape>
      <shape name="Sign" shape="box" place="0,5,0" layer="11"/>
    </object>)",
                                      "map", nullptr);
  // The two floor boxes have their tops at 0 and meet at x = 0; the third stands at the end with
  // its face at x = 10.
  map = SceneObject::Copy(*parts);
  map->Add<PaintColorController>();
  const auto inked = [](Vec3 from, Vec3 way) {
    // A ray that finds no picture gives an empty list, which counts as not inked.
    const std::vector<QxColor> pixels = PaintColorController::PixelsAt(Physics::Ray(from, way, 5));
    return !pixels.empty() && pixels[0].r == 255;
  };
  // Exactly on the joint, so the splash has to reach both boxes. The checks at 0.1 and 0.8 on
  // either side would fail if only the box that was hit took ink.
  Shoot(*own, {0, 2, 0}, -Up);
  Shoot(*own, {8, 2, 0}, Right);
  RunFrames(2);
  for (const float x : {-0.8f, -0.1f, 0.1f, 0.8f}) EXPECT_TRUE(inked({x, 2, 0}, -Up)) << x;
  EXPECT_TRUE(inked({8, 2, 0}, Right));
  EXPECT_FALSE(inked({5, 2, 0}, -Up));
  // This ray meets the underside of the same box, which must not share the pixels of its top.
  EXPECT_FALSE(inked({0.3f, -3, 0}, Up)) << "from below";
  EXPECT_TRUE(map->Find("Sign")->Active()) << "is not solid";
}

// A list of stamps shows the same ink on another client.
TEST_F(PaintTest, InkGoesIntoAListAndComesOutOfIt) {
  RoomInfo& room = *GameCache::RoomInfo;
  room.RoomUserList = room.FightRoomUserList;
  UGCMapTool& tool = *UGCMapTool::Instance;
  RayVerts hit;
  hit.rayGameObject = map;
  hit.rayHitCoord = {0.5f, 0.25f};
  hit.local = 2;
  hit.round = 2;
  // Two equal hits become one entry, and the one without an object is dropped.
  tool.SetAllListToDicForPiexl({hit, hit, RayVerts()});
  ASSERT_EQ(tool.currentWillSendPiexlList.size(), 1U);
  // In a picture of 120 x 120, the coordinate (0.5, 0.25) is pixel (60, 30).
  EXPECT_EQ(tool.currentWillSendPiexlList[0],
            (PiexlIndex{.indexX = 60, .indexY = 30, .textureIndexInList = 0, .colorByte = 2, .round = 2}));

  const TextureController& floor = *PaintColorController::Instance->Pictures()[0];
  const auto green = [&floor] { return std::ranges::count(floor.GetAllPiexl(), QxColor{0, 255, 0, 255}); };
  room.willDetailPiexlDataOfWatchBattle = tool.currentWillSendPiexlList;
  // This entry names a picture the map doesn't have, the next a colour that doesn't exist. Both
  // must be skipped without harm to the good one.
  room.willDetailPiexlDataOfWatchBattle.push_back({.textureIndexInList = 9, .colorByte = 1});
  room.willDetailPiexlDataOfWatchBattle.push_back({.colorByte = 77});
  EXPECT_EQ(green(), 0);
  PaintColorController::Instance->OnInit({{map, 240, 240}});
  // A diamond of radius 2 has 1 + 4 + 8 = 13 pixels.
  EXPECT_EQ(green(), 13) << "a diamond, and nothing of what can't be on this map";
}

TEST_F(PaintTest, StampsAreSetInPortions) {
  PaintColorController& paint = *PaintColorController::Instance;
  const TextureController& floor = *paint.Pictures()[0];
  RayVerts stamp;
  stamp.rayGameObject = map;
  stamp.rayHitColor = PlayerInfo::RedPaintColor;
  const auto painted = [&] {
    const std::vector<QxColor> all = floor.GetAllPiexl();
    return std::count_if(all.begin(), all.end(), [](const QxColor& pixel) { return !pixel.isNonColor(); });
  };
  // One more than a frame takes. The stamps fill rows of 100, each on a pixel of its own: number
  // 250 goes to column 50 of row 2. So the count of painted pixels is the count of stamps done.
  for (int i = 0; i < 251; ++i) {
    // The half puts the stamp in the middle of its pixel, away from rounding at the edge.
    stamp.rayHitCoord = (Vec2(i % 100, i / 100) + 0.5f) / Vec2(floor.GetWidth(), floor.GetHeight());
    paint.AddListInQueueWithRayVerts(stamp);
  }
  RunFrames();
  EXPECT_EQ(painted(), 250);
  RunFrames();
  EXPECT_EQ(painted(), 251);
}

TEST_F(PaintTest, AStampIsADiamondInsideThePicture) {
  TextureController picture;
  // Small and not square, so that mixing up width and height would show in the last case.
  picture.InitWithRect(10, 8, {});
  const struct {
    Vec2 place;
    int radius;
    std::vector<std::pair<int, int>> pixels;
  } cases[] = {
      {{4.7f, 2.2f}, 0, {{4, 2}}},
      {{4.5f, 2.5f}, 1, {{3, 2}, {4, 2}, {5, 2}, {4, 3}, {4, 1}}},
      {{0, 0}, 1, {{0, 0}, {1, 0}, {0, 1}}},
      {{0.5f, 0.5f}, 1, {{0, 0}, {1, 0}, {0, 1}}},
      {{9.9f, 7.9f}, 1, {{8, 7}, {9, 7}, {9, 6}}},
  };
  // The order of the pixels is compared too: the centre's row from left to right, then the row at
  // y + 1, then the one at y - 1. Fractions are cut off, and what falls outside is left out, so a
  // corner keeps 3 of 5 pixels.
  for (const auto& [place, radius, pixels] : cases) {
    std::vector<std::pair<int, int>> found;
    for (const auto [x, y] : PaintColorController::GetAround(place, radius, picture)) found.emplace_back(x, y);
    EXPECT_EQ(found, pixels) << place.x << ", " << radius;
  }
  // Radius r gives 2r(r + 1) + 1 pixels, so 2 gives 13 and 3 gives 25. The picture is made larger
  // first, so that no edge cuts them.
  for (const auto& [radius, count] : {std::pair(2, 13), {3, 25}}) {
    picture.InitWithRect(20, 20, {});
    EXPECT_EQ(PaintColorController::GetAround({10, 10}, radius, picture).size(), size_t(count));
  }
}

TEST_F(PaintTest, EveryAttackLeavesInk) {
  // One made-up skill with enough filled in for all the attacks below. The bullet only points to
  // it, so it has to outlive the calls.
  Skill skill;
  skill.DyeingIMGID = 130001;
  skill.DyeingScale = 1;
  skill.AttackDistance = 8;
  skill.AttackWidth = 1;
  skill.DamageRadius = 6;
  skill.DamageRangeType = 1;
  skill.InkSpreadDistance = 3;
  Buff buff;
  buff.BuffParam2 = 3;
  BulletInfo bullet;
  bullet.SkillInfo = &skill;
  bullet.AttackRace = Race::人;
  bullet.AttackUserID = own->UserId;
  bullet.SkillMsg = std::make_shared<SkillMessage>();
  bullet.SkillMsg->StartPos = bullet.SkillMsg->EndPos = {0, 1, 0};
  const Ref<SceneObject> thing = SceneObject::Make("thing");
  thing->SetPosition({0, 0.5f, 0});
  const Vec3 place(0, 0.5f, 0);
  const Painter painter(*own);
  const std::pair<const char*, std::function<void()>> attacks[] = {
      {"tutorial", [&] { QXFightRange::DrawWithBulletInfo(*thing, place, Up); }},
      {"drop", [&] { QXFightRange::DrawInkLeakage(place, painter); }},
      {"brush", [&] { QXFightRange::BrushPaintWithRay(place, *thing, skill, painter); }},
      {"charged", [&] { QXFightRange::BuildupPaintWithRay(bullet, painter, Right, Forward); }},
      {"bomb", [&] { QXFightRange::BombPaintWithRay(bullet, place, painter); }},
      {"bubble", [&] { QXFightRange::PaoPaoPaintWithRay(bullet, place, painter); }},
      {"blast", [&] { QXFightRange::BlastBuffPaintWithRay(buff, place, painter); }},
      {"slam", [&] { QXFightRange::HitFloorPaintWithRay(bullet, *thing, painter); }},
      {"rocket", [&] { QXFightRange::FightWithRocket(bullet); }},
      {"death", [&] { LibsDyeInk::DyeInk(painter, "Brush_1", place, 1); }},
  };
  for (const auto& [name, attack] : attacks) {
    // Wiped before each attack, so the red found afterwards can only be its own.
    PaintColorController::Instance->ResetAllColor();
    attack();
    RunFrames(2);
    const std::vector<QxColor> all = PaintColorController::Instance->Pictures()[0]->GetAllPiexl();
    EXPECT_GE(std::count(all.begin(), all.end(), (QxColor{255, 0, 0, 255})), 4) << name;
  }
  // Carries nothing but the real colour of the right side; Painter has to find the paint colour
  // that belongs to it.
  PlayerInfo tower;
  tower.SelfColor = GameCache::RoomInfo->RightColor;
  EXPECT_EQ(Painter(tower).ink, PlayerInfo::GreenPaintColor) << "who knows only a real colour";
  // No fighter has this id. The rocket that left ink a moment ago must now leave none.
  bullet.AttackUserID = 77;
  PaintColorController::Instance->ResetAllColor();
  QXFightRange::FightWithRocket(bullet);
  RunFrames(2);
  EXPECT_TRUE(PaintColorController::PixelsAt(Physics::Ray({0, 1, 0}, -Up, 5))[0].isNonColor()) << "who fired left";
}

TEST_F(PaintTest, MapsBeginWithTheirStrips) {
  GameCache::RoomInfo->mapId = 5;
  // Emptied so that the strip below is the only one for this map.
  GameCache::MapPaintDatas.Clear();
  // A start and the ends of two sides, which span x from 2 to 5 and z from 2 to 8. Of the points
  // checked, (4, 6) lies inside and (8, 6) outside.
  MapPaintData strip{
      .ID = 1, .MapID = 5, .StrPosStart = "2,1,2", .StrPosV = "2,1,8", .StrPosH = "5,1,2", .SelfColor = "0"};
  GameCache::MapPaintDatas.Add(strip);
  SceneObject::Make("strips")->Add<AutoPaint>();
  const auto points = SceneObject::Make("points")->Add<DefaultPaintController>();
  // Saved points are given as picture coordinates: 0.9 of 120 is pixel 108, 0.8 is pixel 96. The
  // second has the type 7, which stands for no colour, so its pixel stays bare.
  points->uv2SavedList = {{0.9f, 0.9f}, {0.8f, 0.9f}};
  points->typeColorArray = {0, 7};
  points->rotCountArray = {1, 1};
  RunFrames(3);
  EXPECT_EQ(PaintColorController::PixelsAt(Physics::Ray({4, 1, 6}, -Up, 5))[0].g, 255);
  EXPECT_TRUE(PaintColorController::PixelsAt(Physics::Ray({8, 1, 6}, -Up, 5))[0].isNonColor());
  const TextureController& floor = *PaintColorController::Instance->Pictures()[0];
  EXPECT_EQ(floor.GetPiexl(108, 108).r, 255);
  EXPECT_TRUE(floor.GetPiexl(96, 108).isNonColor());
}

TEST_F(PaintTest, InkTravelsAsText) {
  PaintColorController& paint = *PaintColorController::Instance;
  std::string letters;
  std::vector<int> lengths;
  // A digit before a letter is the length of its run. 12a counts as 2, a number cut off by a space
  // is forgotten, and both a missing number and 0 mean 1.
  paint.InitByteTexture("12a2 zb0c", letters, lengths);
  EXPECT_EQ(letters, "azbc");
  EXPECT_EQ(lengths, (std::vector{2, 1, 1, 1}));
  TextureController& floor = *paint.Pictures()[0];
  // Painted before the download arrives, at the pixel where the second `a` of the text would go.
  floor.SetPiexl(1, 0, {0, 0, 255, 255});
  paint.SetPiexlByDownload(letters, lengths);
  // The text alone would read aazbc. Pixel 1 keeps its blue, written as c, and the untouched pixel
  // after the run is z for bare.
  EXPECT_EQ(PaintText::Sample(1).substr(0, 6), "aczbcz") << "newer ink stays";
  floor.SetPiexl(0, 0, {1, 2, 3, 255});
  paint.UploadTxtToCloud();
  EXPECT_EQ(TakeLog().size(), 1u) << "a colour without a letter";
  // Removes the odd colour too, so the upload below is not disturbed by it.
  paint.ResetAllColor();

  HostProcess host;
  PaintText::store = host.Address() + "/";
  Shoot(*own, {3, 2, 3}, -Up);
  RunFrames(2);
  const Hit below = Physics::Ray({3, 2, 3}, -Up, 5);
  paint.UploadTxtToCloud();
  // The upload goes on in the background, so the stored text is asked for until it is there.
  // Downloading earlier could find nothing.
  ASSERT_TRUE(RunUntil([&] {
    const WebRequest stored = WebRequest::Get(PaintText::store + "roomdata/1.txt");
    while (!stored.Done()) std::this_thread::yield();
    return stored.Ok();
  }));
  // Wiped first, so that red at this spot can only have come out of the stored text.
  paint.ResetAllColor();
  paint.DownloadTxtFromCloud();
  EXPECT_TRUE(RunUntil([&] { return PaintColorController::PixelsAt(below)[0].r == 255; }));
}

TEST_F(PaintTest, TheTallyCountsWallsHalf) {
  const Ref<LiveInFightingInstance> live = SceneObject::Make("live")->Add<LiveInFightingInstance>();
  const QxColor red = PlayerInfo::RedPaintColor, green = PlayerInfo::GreenPaintColor;
  std::vector<QxColor> colours(130);
  // Three reds and the green at 99 lie on the floor, which ends at FloorCount; the red at 100 is
  // on a wall. The last pixel has a colour of neither side.
  std::fill_n(colours.begin(), 3, red);
  colours[99] = green;
  colours[100] = red;
  colours[129] = {9, 9, 9, 255};
  live->FloorCount = 100;
  std::vector<int> result;
  const auto take = [&](int first, int second, int bare) { result = {first, second, bare}; };
  live->CalculateResultWithDelay(colours, red, green, take);
  // Counting is spread over frames: 130 pixels are not done after 40 but are after 80, while the
  // two pixels further down need no more than 3.
  RunFrames(40);
  EXPECT_TRUE(result.empty());
  RunFrames(40);
  // Red is 3 and a half, cut to 3. Bare pixels are not halved: 130 less three reds, one green, the
  // red on the wall and the stranger make 124.
  EXPECT_EQ(result, (std::vector{3, 1, 124}));
  live->CalculateResultWithDelay({red, green}, red, green, take);
  RunFrames(3);
  EXPECT_EQ(result, (std::vector{1, 1, 0}));
}

TEST_F(PaintTest, WhoStandsInTheOwnBaseIsSafe) {
  const Ref<LiveInFightingInstance> live = SceneObject::Make("live")->Add<LiveInFightingInstance>();
  SceneObject::Make("Base1")->SetPosition({10, 3, 0});
  SceneObject::Make("Base2")->SetPosition({-10, 3, 0});
  const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(own->UserId);
  // The base hangs 3 up, so a fighter 4 away on the ground is 5 from it in a straight line. At 4.1
  // it is about 5.08, just beyond the limit.
  fighter->Object().SetPosition({10, 0, 4});
  RunFrames(5);
  EXPECT_FALSE(own->IsInvincible);
  // Until the bases have been looked up, standing near one protects nobody, as the check before
  // this shows.
  live->SetBaseObject();
  RunFrames(5);
  EXPECT_TRUE(own->IsInvincible);
  fighter->Object().SetPosition({10, 0, 4.1f});
  RunFrames(5);
  EXPECT_FALSE(own->IsInvincible);
}

TEST_F(PaintTest, EffectsLieOnTheSideOfWhoMadeThem) {
  const Ref<SceneObject> effect = SceneObject::Make("effect");
  const auto layer = [&](int attacker) {
    QXFight::SetEffectObjectLayer(*effect, attacker);
    return effect->Layer();
  };
  // Ids from MinMonsterID on belong to monsters, and this one has no fighter in the room; it
  // counts as hostile, unlike the unknown player id 12345.
  constexpr int Tower = GameCache::MinMonsterID + 1;
  EXPECT_EQ(layer(own->UserId), SettingUtil::friendlyEffLayer);
  EXPECT_EQ(layer(other->UserId), SettingUtil::enemyEffLayer);
  EXPECT_EQ(layer(12345), SettingUtil::friendlyEffLayer) << "nobody's";
  EXPECT_EQ(layer(Tower), SettingUtil::enemyEffLayer);
  EXPECT_EQ(QXFight::WillRayForEffect(SettingUtil::friendlyEffLayer), SettingUtil::friendEffectSimulationRayLayer);
  EXPECT_EQ(QXFight::willRayHarmLayerExt(*own), SettingUtil::enemyHarmRayLayer);
  // In this style the same calls give wider masks: a friendly effect meets the simulation layers
  // of both sides, and the harm mask is the extended one.
  GameCache::RoomInfo->SetMFightStyle(FightStyle::限时击败);
  EXPECT_EQ(QXFight::WillRayForEffect(SettingUtil::friendlyEffLayer),
            SettingUtil::friendEffectSimulationRayLayer | SettingUtil::enemyEffectSimulationRayLayer);
  EXPECT_EQ(QXFight::willRayHarmLayerExt(*own), SettingUtil::enemyHarmRayLayerExt);
}

TEST_F(PaintTest, VolumesFeelWhatTheyTouch) {
  BoxPhysical box({1, 0.5f, 2.2f});
  box.OnInitWithColliderFloorLayer(Vec3(1));
  // The number of rays follows from the size: a thin box needs fewer than a long one.
  EXPECT_EQ(box.Rays().size(), 16u);
  box.OnInitWithColliderFloorLayer({0.1f, 1, 1});
  EXPECT_EQ(box.Rays().size(), 14u);
  LittleBoxPhysical little;
  little.OnInitWithColliderFloorLayer(Vec3(1));
  EXPECT_EQ(little.Rays().size(), 4u);
  // Quat(1, 0, 0, 0) is no turn at all, as w comes first. With size 1 the floor is felt from 0.2
  // above it, but not from 0.3.
  EXPECT_FALSE(little.isCollisionToOther({0, 0.3f, 0}, Quat(1, 0, 0, 0)));
  const Hit hit = little.isCollisionToOther({0, 0.2f, 0}, Quat(1, 0, 0, 0));
  ASSERT_TRUE(hit);
  EXPECT_TRUE(Near(hit.normal, Up));
  // Set before the next initialisation, which builds the rays anew: six now where there were four,
  // each half of the size 2 in length.
  little.IsBox = true;
  little.OnInitWithColliderAndLayer(SettingUtil::friendlyEffLayer, Vec3(2), Layer(3));
  EXPECT_EQ(little.Rays().size(), 6u);
  EXPECT_EQ(little.Rays()[0].length, 1);
  EXPECT_FALSE(little.isCollisionToOther({0, 0.2f, 0}, Quat(1, 0, 0, 0))) << "looks elsewhere";
}

class PaintPictureTest : public PaintTest {
 protected:
  // Set in the constructor because that runs before SetUp, where the client is started.
  PaintPictureTest() { drawing = true; }
};

// Look at the pictures after a change of the splats or of the ink's shader.
TEST_F(PaintPictureTest, ShotsOfTwoTeams) {
  const Ref<Camera> camera = SceneObject::Make("camera")->Add<Camera>();
  camera->Object().Place({3, 3.2f, -9}, Euler(14, -14, 0));
  const auto person = Templates::Parse(R"(<model><use part="figures/Person"/></model>)", "person", nullptr);
  SceneObject::Copy(*person)->SetPosition({2, 0, -4});
  for (const Vec3& place : {Vec3(-8, 5, 2), Vec3(-6, 5, 3), Vec3(-4.5f, 5, 4.2f), Vec3(-2, 5, 4), Vec3(1, 5, 8),
                            Vec3(5, 5, 0), Vec3(-12, 5, -5)})
    Shoot(*own, place, -Up);
  for (const Vec3& place : {Vec3(-1, 5, 2), Vec3(1, 5, 2.5f), Vec3(2, 5, 3.5f), Vec3(-3, 5, -2), Vec3(8, 5, 6)})
    Shoot(*other, place, -Up);
  // At this height and direction the shots meet the back wall; those along -Right below meet the
  // left one.
  for (const float x : {-5.0f, -3.0f}) Shoot(*own, {x, 3, 0}, Forward);
  Shoot(*other, {-1, 3.5f, 0}, Forward);
  Shoot(*other, {0, 4, 0}, -Right);
  Shoot(*own, {0, 3, 5}, -Right);
  RunFrames(10);
  // Named in full because the Shoot of PaintTest hides the one that takes the picture.
  ClientTest::Shoot("paint_shots");
}

TEST_F(PaintPictureTest, AYard) {
  map->DestroyNow();
  const auto bundle = Bundle::Open(Files::Shipped() + "/../course/Scenes/Yard.rs");
  const auto scene = bundle->Load<SceneObject>("Yard.xml");
  ASSERT_TRUE(scene);
  // Only the map is taken from the scene, so the camera and the light are made here.
  map = SceneObject::Copy(*scene->Find("Map"));
  const Ref<Camera> camera = SceneObject::Make("camera")->Add<Camera>();
  SceneObject::Make("sun")->Add<Light>()->Object().SetEulerDegrees({48, -32, 0});
  camera->Object().Place({10, 14, -26}, Euler(28, -10, 0));
  // A fixed seed, so that the spots stay the same from run to run and pictures can be compared.
  std::minstd_rand random(3);
  std::uniform_real_distribution<float> x(-14, 28), z(-18, 18);
  for (int i = 0; i < 160; ++i) {
    const Vec3 place(x(random), 12, z(random));
    // A slanting border divides the yard: (0, 0) goes to the own side, (10, 0) to the other. Each
    // spot needs ground below it, or Shoot reports a failure.
    Shoot(place.x + place.z < 5 ? *own : *other, place, -Up);
  }
  for (const float at : {-14.0f, -18.0f, -20.0f}) Shoot(*other, {15, 1, at}, Right);
  RunFrames(30);
  ClientTest::Shoot("paint_yard");
  camera->Object().Place({0, 75, 0}, Euler(90, 0, 0));
  RunFrames(1);
  ClientTest::Shoot("paint_yard_above");
}

TEST_F(PaintPictureTest, StrokesLinesAndBlasts) {
  const Ref<Camera> camera = SceneObject::Make("camera")->Add<Camera>();
  camera->Object().Place({0, 16, -16}, Euler(45, 0, 0));
  const auto person = Templates::Parse(R"(<model><use part="figures/Person"/></model>)", "person", nullptr);
  SceneObject::Copy(*person)->SetPosition({2, 0, -6});
  GameCache::RoomInfo->SetMFightStyle(FightStyle::限时击败);  // in real colours
  own->SelfPaintColor = TeamColours::GetDLDQxColor(2);
  other->SelfPaintColor = TeamColours::GetDLDQxColor(4);
  // Called once the style and both fighters' colours have changed, so that the map's shader is set
  // up for the new ones.
  PaintColorController::ResetPaintShader(*map);
  // A copy, because `use` changes its values and the shared table must stay as it is.
  Skill skill = *GameCache::BaseSkills.Find(1211);
  const Ref<SceneObject> brush = SceneObject::Make("brush");
  for (int i = 0; i < 12; ++i) {
    // A wavy stroke in twelve steps: z runs from -6 to 5 while x swings by up to 2 around -10,
    // reaching about -8 at the fifth step.
    brush->Place({-10 + std::sin(static_cast<float>(i) * 0.4f) * 2, 0.5f, static_cast<float>(i) - 6}, Euler(0, 20, 0));
    QXFightRange::BrushPaintWithRay(brush->Position(), *brush, skill, *own);
  }
  BulletInfo bullet;
  bullet.SkillMsg = std::make_shared<SkillMessage>();
  bullet.AttackRace = Race::人;
  bullet.AttackUserID = other->UserId;
  // Overwrites the one skill and works out its ranges again. The bullet points to that same skill,
  // so each attack has to be made before the next call.
  const auto use = [&](int id) {
    skill = *GameCache::BaseSkills.Find(id);
    skill.SetDamageRange();
    skill.SetAttackDistance(nullptr);
    skill.SetAttackWidth(nullptr);
    bullet.SkillInfo = &skill;
  };
  use(1101);
  bullet.SkillMsg->StartPos = {-4, 1, -6};
  QXFightRange::BuildupPaintWithRay(bullet, *other, Right, Forward, Vec3(-4, 1, 8));
  use(2001);
  QXFightRange::BombPaintWithRay(bullet, {2, 0.2f, 0}, *own);
  use(1301);
  QXFightRange::PaoPaoPaintWithRay(bullet, {2, 0.2f, 5}, *other);
  use(3003);
  QXFightRange::FightWithLongJuanFeng({10, 0, 2}, bullet);
  // Eight drops in a slanting row, from x = 5 to 11.3, close enough to show how small splashes
  // join.
  for (int i = 0; i < 8; ++i) QXFightRange::DrawInkLeakage({5 + i * 0.9f, 0, -6 + i * 0.2f}, *own);
  RunFrames(30);
  ClientTest::Shoot("paint_attacks");
}

}  // namespace
