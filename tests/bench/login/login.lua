-- Ends the client as soon as the login can be seen.
waitfor(function() return find("Canvas/UIParent/login(Clone)") end, 20)
wait(0)
log("the login is there")
quit(0)
