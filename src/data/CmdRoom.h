// What a room is asked, and what it tells of: the same numbers both ways.
#pragma once

struct CmdRoom {
  enum : int {
    SearchGameRoom = 1,
    CreateGameRoom,
    JoinGameRoom,
    FastjoinGameRoom,
    LeaveGameRoom,
    KickGameRoom,
    DropLine,
    ReadyBeginGame,
    StartFight,
    LeaveFight,
    Settlement,
    ChangeRoomInfo,
    ChangeCamp,
    InviteFriend,
    AddRobot,
    ChangeRobotState,
    ChangeRobotController,  // who runs them pauses, or goes on
    LoadCompleted,
    AllLoadCompleted,  // from an owner: begin, whoever isn't ready
    RejoinFight = 21,
    tagMap = 23,  // where somebody of a battle royale jumps
    untagMap,
    tagFightMap,  // where he wants to meet
    untagFightMap
  };
};
