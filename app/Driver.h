#pragma once
#include <functional>
#include <string>

namespace app {

// Plays a script against the game: off screen, in frames of 1/60 s, as fast as the machine can. The same script gives
// the same run, except for the answers of a server, which come in real time. Returns 0 if all expectations held. A
// failure prints the line, the scene and the visible interface.
//
// One command per line; # starts a comment; quotes, "..." or '...', join several words. Places are fractions of the
// screen, from the lower left.
//
//   Before the first frame, and after `restart` or `kill`. What is not given again stays as it was:
//     seed 1    date "2026-03-01 10:00"    lang en    country US    net on     these are the defaults
//     country FR      where the player is. In Europe, and in the unknown country ZZ, a new player is asked for consent
//     tuning FILE     the tuning, by default assets/tuning/live.json; `none` for the built-in values
//     world FILE      all numbers of the world map, instead of assets/tables/world/world.json
//     data DIR        the folder with the player's files. By default, a new folder is made for this run, and deleted
//                     after it. A name without "/" means a folder inside that new folder
//     photo FILE      the picture that the player chooses when the game asks for a photo
//     reached N       the player has reached level N and closed all popups on the way; the game opens at home, or in
//                     the level if N is below 5
//     level N         the same, but the game opens in level N, and the next touch begins the run. Must be the last of
//                     these commands. Without `reached` and `level`, the game opens in level 1 with a new player
//   Time:
//     frames MS       from now on, each frame takes MS milliseconds, as on a slower phone; also before the first frame
//     frames 8 50     frames take random times between 8 and 50 ms, and sometimes 300
//     wait S          runs the game for S seconds, which also pass while it is paused
//     idle S          the same, but the game may rest as if the player does not touch it: see app/Rest.h
//     until WHAT S    waits until WHAT is true; fails after S seconds
//     expect WHAT     fails unless WHAT is true now
//       WHAT is `scene NAME`, `ui "NAME"` (visible and not covered; a disabled button is found only by its text),
//       `pref KEY VALUE` or `state KEY VALUE`. A number may follow <, > or =. Keys are in PlayerPrefsKeys.h. The game
//       names its states with engine::States; `print state ?` fails with a list of them. Some of them are:
//       "memory", the highest memory use so far in megabytes; "grown", the growth of "memory" since the script first
//       asked for "grown"; "calm", the number of seconds without movement, except for swaying in place: after 3 the
//       game draws less, after 20 one picture per second; "signedin", which is 1 while the player is signed in to the
//       game's server. For "loudness" and "peak" see app/SoundRecorder.h.
//   Touches:
//     tap X Y         tap "NAME" (the first visible control with this object name or text. If its popup has just
//                     appeared and takes no taps yet, the tap waits up to three seconds)
//     press X Y       move X Y S (takes S seconds)       release
//     finger 2        the next touches are those of a second finger, until `finger 1`. The first finger stays in place
//     pinch X Y F S   moves two fingers F times as far apart at this place, within S seconds
//     tap random S    random taps and drags for S seconds
//     autoplay on     the game's autoplayer plays the level: it turns the tower until the ball is above the edge of a
//                     gap, and collects letters and keys. `autoplay off` ends all kinds of autoplay
//     autoplay lose   the autoplayer turns deadly pieces under the ball
//     autoplay S D    a simulated finger plays the level, with S seconds of reaction time and up to D degrees of error.
//                     It aims at the middle of gaps: 0.2 5 is a good player
//     back            the back key
//     type TEXT       replaces the text in the text field that was tapped, then presses the return key
//   Events during a game:
//     size 540 960    changes the size of the screen, as on a phone that folds. Widths above 3/4 of the height are
//                     reduced to that
//     notch 60 30     changes the pixels covered by the phone's controls at the top and the bottom
//     leave S         puts the game into the background for S seconds
//     newcontext      deletes all data on the graphics card, as Android may do while the game is in the background
//     trouble S       random taps and drags, while the connection comes and goes, adverts do not answer, and so on
//     rounds N        N rounds of the second mode, with random actions between them; see app/IslandPlayer.h
//     next S          after a win: taps NEXT, and GO ON if the leaderboard follows; fails after S seconds
//     win S           closes what is open, by buttons named "Close", "Claim", "Next" and the like, wins a level and
//                     begins the next one; fails after S seconds
//   Output:
//     shot FILE       a PNG of the frame
//     film DIR S      from now on, saves a picture every S seconds, named by its time; 0 stops
//     record FILE     from now on, records the sound as a WAV; stops with `off` or the end of the game
//     print WHAT      prints the present value of WHAT, such as `print pref currentLevel`
//     tree            the visible interface: name, text, rectangle; `tree FILE` writes it to a file
//     bench S "TITLE" measures S seconds; see app/Bench.h
//   Other commands:
//     repeat N        runs the lines up to `end` N times; cannot be nested
//     set pref KEY int|float|text VALUE                  also before the first frame
//     net off         the device is offline and cannot reach the server, until `net on`; also before the first frame
//     adverts S       an advert appears S seconds after the request, and reports its end S seconds late. After 1.5
//                     seconds without the requested video, the game shows a cover that the player can leave. It waits
//                     60 seconds for a video, and 3 seconds for other adverts
//     adverts none    no network has an advert, until `adverts 0`
//     store S         a payment in the second mode's shop takes S seconds. `store refuse`: it fails. `store later`:
//                     the player pays after the game has ended, and the store reports this after the next start. Also
//                     before the first frame
//     id S            the phone knows only after S seconds whether it has an id of the device from an earlier
//                     installation. Before the first frame
//     platform person 1   from now on, each sign-in with Google uses this account. Other forms: `platform person 2`;
//                         `platform sheet`: the player chooses the account on a sheet; `platform cancel` and
//                         `platform timeout`: the sign-in fails in this way. Also before the first frame
//     reminders open  the phone's question whether the game may send reminders stays open. `reminders allowed`, the
//                     default, and `reminders denied` answer it. Also before the first frame
//     run PROGRAM ...     runs a program of this computer, and fails if that fails; see tests/play/server/nginx/
//     restart         ends the game and starts it again with the same data, in a new process
//     kill            the same, but kills the game at this moment
//
// `startGame` registers the game's scenes and loads the first.
int Drive(const std::string& scriptPath, const std::function<void()>& startGame);

}  // namespace app
