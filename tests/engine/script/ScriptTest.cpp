/*
 * Exercises the bridge between scripts and hooked C++ methods in both directions: scripts replace
 * methods, call them, read and write fields, wait, and work the interface. The fixture sets up two
 * Stall objects, the first pointing to the second, and Run puts the first into the script's global
 * stall. Globals set by one script are still there for the next, which several tests use to hand
 * values on. Expected faults are taken from the log with TakeLog, where their number and order
 * count as well as their text.
 */
#include "engine/script/script.h"

#include <fstream>

#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "tests/Fixture.h"
#include "tests/engine/script/hooked/Stall.h"

using testing::ElementsAre;
using testing::HasSubstr;

class ScriptTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    stall = SceneObject::Make("Stall")->Add<Stall>();
    stall->next = SceneObject::Make("Next")->Add<Stall>();
    stall->next->coins = 500;
    // The cap leaves its last value at 3 so that a later test can tell whether a full Ware came
    // back.
    stall->wares = {{7, "cap", {1, 2}, 3}, {4, "shoe"}};
  }
  // The text must come to its end at once.
  void Run(const std::string& text) { EXPECT_TRUE(Scripts::Run("stall = find('Stall') " + text, "test.lua")) << text; }

  Ref<Stall> stall;
};

TEST_F(ScriptTest, AMethodIsReplacedAndComesBack) {
  Run("hotfix('Stall.Add', function(self, a, b) return original(self, a, b) * 10 end)");
  // The original gives 1 + 2 = 3, and the patch makes 30 of it.
  EXPECT_EQ(stall->Add(1, 2), 30);
  // The patch takes two numbers and hands on two, so the 3 is lost and the sum stays 3, times ten.
  EXPECT_EQ(stall->Add(1, 2, 3), 30) << "a patch gets the calls of all methods of the name";
  Run("hotfix('Stall.Add', nil)");
  EXPECT_EQ(stall->Add(1, 2), 3);

  // A static method has no object, so the patch gets no self.
  Run("hotfix('Stall.Twice', function(n) return n * 3 end)");
  EXPECT_EQ(Stall::Twice(5), 15);
  // Stopping the scripts takes their patches away, and the original doubles again.
  Scripts::Stop();
  EXPECT_EQ(Stall::Twice(5), 10);
}

TEST_F(ScriptTest, ArgumentsAndResultsOfAllKindsGoThroughScripts) {
  // Every method is replaced by one that only hands on: nothing may change.
  const char* names[] = {"Add",  "Greet",  "Title",  "Shift", "Worse", "Neighbour", "Richer", "Describe", "Rename",
                         "Take", "Sorted", "Answer", "Ask",   "Count", "Wrap",      "Maybe",  "Secret"};
  // The first pass runs without patches and shows that the expectations hold for the methods
  // themselves.
  for (const bool patched : {false, true}) {
    SCOPED_TRACE(patched);
    if (patched)
      for (const std::string name : names)
        Run("hotfix('Stall." + name + "', function(...) calls = (calls or 0) + 1 return original(...) end)");
    // Take spends coins, so both passes begin with the same amount.
    stall->coins = 100;
    EXPECT_EQ(stall->Greet("Xiao Ming", true), "hello Xiao Ming!");
    EXPECT_EQ(stall->Title(), "stall");
    EXPECT_EQ(stall->Shift({1, 2, 3}, 0.5f), Vec3(1.5f, 2.5f, 3.5f));
    EXPECT_EQ(stall->Worse(Mood::Calm), Mood::Angry);
    EXPECT_EQ(stall->Neighbour(nullptr), stall->next);
    EXPECT_EQ(stall->Neighbour(stall->next), nullptr);
    EXPECT_EQ(stall->Richer(*stall->next), stall->next.Get());
    EXPECT_EQ(stall->Describe(stall->wares[0]), "cap 10");
    Ware ware;
    stall->Rename(ware, "hat");
    EXPECT_EQ(ware.name, "hat");
    int price = 30;
    std::vector<std::string> receipt = {"stall"};
    EXPECT_TRUE(stall->Take(price, receipt));
    // The price is passed by reference, so the script's way back has to write it into the caller's
    // variable.
    EXPECT_EQ(price, 0);
    EXPECT_THAT(receipt, ElementsAre("stall", "paid"));
    const std::vector<Ware> sorted = stall->Sorted(stall->wares);
    ASSERT_EQ(sorted.size(), 2u);
    // The cap stands first in wares and second here; its hidden value and sizes must have come
    // along through the script.
    EXPECT_EQ(sorted[1].hidden, 3);
    EXPECT_THAT(sorted[1].sizes, ElementsAre(1, 2));
    EXPECT_EQ(stall->Answer(Json::Of({{"what", "时间"}})).Text(), R"({"asked":"时间","list":[1,2.5]})");
    int answered = 0;
    stall->Ask(8, [&](bool succeeded, const Json& reply) { answered = succeeded ? reply["number"].Int() : -1; });
    EXPECT_EQ(answered, 8);
    EXPECT_EQ(stall->Count([](const std::string& word) { return static_cast<int>(word.size()); }), 8);
    const auto wrapped = std::make_shared<Ware>();
    // The very same shared object is expected, not one with equal contents.
    EXPECT_EQ(stall->Wrap(wrapped, {}), wrapped);
    EXPECT_EQ(stall->Maybe(5), "5");
    EXPECT_EQ(stall->Maybe({}), std::nullopt);
  }
  // Neighbour and Maybe are called twice and 13 others once, which makes 17. Add and Secret are
  // patched but not called in the loop, and the pass without patches counts nothing.
  Run("assert(calls == 17, 'calls: ' .. tostring(calls))");
}

TEST_F(ScriptTest, ScriptsCallMethodsAndReadFields) {
  // Arguments taken by reference come back as further results: Take returns its answer, the price
  // now at 0, and the receipt, while the coins go from 100 to 60. Surplus arguments are dropped,
  // and tables become structs by the names of their fields. Lists count from 1 in Lua, so the
  // first ware is the cap, with a price of 10 * 2 = 20.
  Run(R"(
    assert(call('Stall.Add', stall, 1, 2) == 3)
    assert(call('Stall.Add', stall, 1, 2, 3) == 6)
    assert(call('Stall.Add', stall, 1, 2, 3, 'more than it takes') == 6)
    assert(call('Stall.Twice', 4) == 8)
    assert(call('Stall.Secret', stall, 1) == 1001)
    assert(call('Stall.Describe', stall, {id = 2, name = 'bag'}) == 'bag 2')
    assert(call('Ware.Price', get(stall, 'wares')[1], 2) == 20)
    local done, left, receipt = call('Stall.Take', stall, 40, {})
    assert(done and left == 0 and receipt[1] == 'paid' and get(stall, 'coins') == 60)
    call('Stall.Ask', stall, 3, function(succeeded, reply) answer = succeeded and reply.number end)
    assert(answer == 3)
    assert(call('Stall.Count', stall, function(word) return #word end) == 8)
    assert(call('Stall.Shift', stall, {x = 1}, 1).x == 2)
    local next = get(stall, 'next')
    assert(next == call('Stall.Neighbour', stall) and get(next, 'coins') == 500)
    set(stall, 'coins', 7)
    set(stall, 'wares', {{id = 1, name = 'sock', sizes = {3}}})
    set(stall, 'next', nil)
  )");
  EXPECT_EQ(stall->coins, 7);
  // One for each set in the script; the object learns of fields written from outside.
  EXPECT_EQ(stall->fieldsSet, 3);
  EXPECT_EQ(stall->next, nullptr);
  // Stops the test here if the list is empty, since the next line reads its first element.
  ASSERT_EQ(stall->wares.size(), 1u);
  EXPECT_THAT(stall->wares[0].sizes, ElementsAre(3));
}

TEST_F(ScriptTest, AFaultEndsOneCallAndIsLoggedWithItsPlace) {
  struct Case {
    // A null fault marks a text that must run without one.
    const char *text, *fault;
  };
  // The limits have to hold where a script could dodge them: inside pcall, which would otherwise
  // swallow the stop and loop on, and inside a single long pattern search, where no script line is
  // run. Names such as load and io are simply nil to a script, so using them fails like any
  // misspelt word.
  const Case cases[] = {
      {"\n\nerror('oh')", "test.lua:3: oh"},
      {"call('Stall.None', stall)", "test.lua:1: there is no method Stall.None"},
      {"call('Stall.Add', stall, 'x', 1)", "int expected, got a text"},
      {"call('Stall.Describe', stall, {colour = 1})", "Ware has no field \"colour\""},
      {"call('Ware.Price', stall, 1)", "Ware expected, got SceneObject \"Stall\""},
      {"get(stall, 'title')", "has no field \"title\""},
      {"call('Stall.Fail', get(stall, 'next'))", "used a missing Stall"},
      {"wait(0) pcall(wait)", nullptr},
      {"while true do end", "ran for too long"},
      {"while true do pcall(function() while true do end end) end", "ran for too long"},
      {"local x = (('a'):rep(200000)):find(('.-'):rep(3) .. 'b')", "ran for too long"},
      {"local text = ('x'):rep(1e9)", "not enough memory"},
      {"load('x = 1')", "nil value (global 'load')"},
      {"io.open('x')", "nil value (global 'io')"},
      {"os.execute('true')", "nil value (field 'execute')"},
      {"getmetatable(stall).__gc(stall)", "boolean value"},
      {"x = = 1", "test.lua:1: unexpected symbol"},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.text);
    // True is expected exactly where no fault is given.
    EXPECT_EQ(Scripts::Run("stall = find('Stall') " + std::string(test.text), "test.lua"), !test.fault);
    // ElementsAre with one matcher also demands that a fault is logged once and not repeated.
    if (test.fault) EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr(test.fault)));
  }

  Run("hotfix('Stall.Add', function() error('no sum') end) hotfix('Stall.Richer', function() return 5 end)");
  // The C++ caller goes on after a failed patch and gets an empty result: 0 for a number, null for
  // an object. A result of the wrong type counts as a failure as well.
  EXPECT_EQ(stall->Add(1, 2), 0);
  EXPECT_EQ(stall->Richer(*stall), nullptr);
  EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("test.lua:1: no sum"), HasSubstr("object expected, got number")));
}

TEST_F(ScriptTest, HandlesOutliveNothing) {
  Run(R"(
    hotfix('Ware.Price', function(self) ware = self return 0 end)
    hotfix('Stall.Describe', function(self, item) copy = item return '' end)
  )");
  // Describe's item is kept by the script as a copy and can be read later. The self of Price is a
  // ware inside the list, on loan for the call, so reading it afterwards must fail.
  stall->Describe(stall->wares[0]);
  stall->wares[0].Price(1);
  Run("assert(get(copy, 'name') == 'cap')");
  EXPECT_FALSE(Scripts::Run("get(ware, 'name')", "test.lua"));
  stall->Object().DestroyNow();
  // Calls Scripts::Run directly, because Run would look up the stall again; here the old handle to
  // the destroyed object is wanted.
  EXPECT_FALSE(Scripts::Run("get(stall, 'coins')", "test.lua"));
  EXPECT_FALSE(Scripts::Run("call('Stall.Add', stall, 1, 2)", "test.lua"));
  EXPECT_THAT(TakeLog(), testing::Each(HasSubstr("the object is gone")));
}

TEST_F(ScriptTest, CallbacksReachTheOriginalLater) {
  // Keeps original and the C++ callback in a closure that outlives the patched call.
  Run("hotfix('Stall.Ask', function(self, n, answer) later = function() original(self, n + 1, answer) end end)");
  int answered = 0;
  stall->Ask(1, [&](bool, const Json& reply) { answered = reply["number"].Int(); });
  EXPECT_EQ(answered, 0);
  Run("later()");
  // The script's n + 1 turned 1 into 2, and the answer came just when later ran.
  EXPECT_EQ(answered, 2);
}

TEST_F(ScriptTest, RoutinesAreReplacedAndMayWait) {
  Run(R"(
    hotfix('Stall.Open', function(self, steps)
      wait(0)
      set(self, 'coins', 1)
      original(self, steps + 1)
      set(self, 'coins', 2)
    end)
  )");
  // The second pass reaches the patched Open through OpenTwice, which awaits it; both ways must
  // take the same frames and give the same counts.
  for (const bool nested : {false, true}) {
    stall->opened = 0;
    Running running = stall->Run(nested ? stall->OpenTwice(1) : stall->Open(2));
    // The first wait holds the patch back by a frame. The original then gets 2 + 1 = 3 steps and
    // has done one of them by now; coins turn to 2 once it has finished.
    RunFrames(2);
    EXPECT_EQ(stall->coins, 1);
    EXPECT_EQ(stall->opened, 1);
    RunFrames(2);
    EXPECT_TRUE(running.Done());
    EXPECT_EQ(stall->opened, 3);
    EXPECT_EQ(stall->coins, 2);
  }
  // It ends with its object, in the middle of a wait; who called it goes on.
  stall->Run(stall->Open(50));
  // The script waits inside call until the routine ends, so over shows that it was released when
  // the object went.
  Run("call('Stall.Open', stall, 50) over = true");
  RunFrames(5);
  stall->Object().Destroy();
  RunFrames(2);
  EXPECT_TRUE(Scripts::Run("assert(over)", "test.lua"));

  Run("hotfix('Stall.OpenTwice', function(self) original(self, 1) original(self, 1) end) hotfix('Stall.Open', nil)");
  const Ref<Stall> next = SceneObject::FindPath("Next")->Get<Stall>();
  const Running twice = next->Run(next->OpenTwice(9));
  RunFrames(5);
  EXPECT_TRUE(twice.Done());
  // The patch runs the original twice with 1 instead of once with 9, and each run opens 2.
  EXPECT_EQ(next->opened, 4);

  Run("stall = find('Next') call('Stall.Open', stall, 3) opened = true");
  RunFrames(2);
  // A script that calls a routine is held up like one that waits: nothing after the call has run
  // yet.
  Run("assert(not opened)");
  RunFrames(2);
  Run("assert(opened)");
}

TEST_F(ScriptTest, TextsDriveTheInterface) {
  Interface::MakeRoot();
  const Ref<SceneObject> parent = SceneObject::FindPath("Canvas/UIParent");
  // Nodes are set 150 apart, so that a drag of -150 from OK ends on Name.
  const auto make = [&](const char* name, float y) {
    const Ref<SceneObject> node = SceneObject::Make(name, parent);
    node->Add<Rect>()->SetAnchoredPosition({0, y});
    node->Add<Image>();
    return node;
  };
  int clicks = 0;
  make("OK", 150)->Add<Button>()->clicked.Add(*parent, [&] { ++clicks; });
  // Of the typed 'abcd' the field keeps 'abc'.
  make("Name", 0)->Add<InputField>()->limit = 3;
  make("Hidden", -150)->SetActive(false);
  // True means that the script got under way without a fault; its clicks, drags and waits need
  // frames, which RunUntil supplies below. The hidden node has to refuse a click, and waitfor has
  // to give up with a fault once its time is over.
  ASSERT_TRUE(Scripts::Run(R"(
    local name = find('Canvas/UIParent/Name')
    name:type('abcd')
    assert(name:text() == 'abc')
    assert(not find('Canvas/UIParent/Hidden'):shown() and not find('Canvas/None'))
    find('Canvas/UIParent/OK'):click()
    find('Canvas/UIParent/OK'):drag(0, -150)
    local done, fault = pcall(waitfor, function() return false end, 0.01)
    assert(not done and fault:find('in vain'))
    assert(not pcall(find('Canvas/UIParent/Hidden').click, find('Canvas/UIParent/Hidden')))
    quit(7)
  )",
                           "test.lua"));
  EXPECT_TRUE(RunUntil([] { return Engine::Quitting(); }));
  // The click counts; the drag that starts on the same button must not.
  EXPECT_EQ(clicks, 1);
}

TEST_F(ScriptTest, AFolderRunsInTurnAndEndsTheClientWhenItFails) {
  // The process number keeps test runs going on side by side out of each other's folder.
  const std::string folder = testing::TempDir() + "scripts" + std::to_string(getpid());
  std::filesystem::create_directories(folder);
  const auto write = [&](const char* name, const char* text) { std::ofstream(folder + "/" + name) << text; };
  EXPECT_FALSE(Scripts::RunFolder(folder));
  // Written first but due second: b needs the value that a sets after its wait, so it passes its
  // assert just if files run by name, each after the one before has ended.
  write("b.lua", "assert(first == 1) error('second')");
  write("a.lua", "wait(0.1) first = 1");
  // Would be a syntax error in Lua, and the log shows no complaint about it.
  write("notes.txt", "= =");
  EXPECT_TRUE(Scripts::RunFolder(folder));
  RunSeconds(0.2);
  // The error in b comes while frames run, too late for the answer of RunFolder, so it ends the
  // client instead.
  EXPECT_TRUE(Engine::Quitting());
  write("c.lua", "= =");
  // A syntax error is known before any frame runs and makes the call itself fail.
  EXPECT_FALSE(Scripts::RunFolder(folder));
  std::filesystem::remove_all(folder);
  EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("no scripts"), HasSubstr("b.lua:1: second"), HasSubstr("c.lua:1:")));
}
