-- The second start finds everything there: nothing is fetched.
hotfix("DownLoadDataMgr.DownLoadUpdateResource", function() quit(1) end)
waitfor(function() return find("Canvas/UIParent/login(Clone)") end)
quit(0)
