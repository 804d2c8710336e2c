#pragma once
#include <functional>
#include <string>

namespace app {

// Plays a script against the game: off screen, in frames of 1/60 s, as fast as the machine can. The same script gives
// the same run; only a server, which answers in real time, can change it. 0 when every expectation held; a failure
// prints the line, the scene and the visible interface.
//
// One command a line; # starts a comment; quotes, "..." or '...', hold several words together. Places are fractions of
// the screen, from the lower left.
//
//   Before the first frame, and again after `restart` and `kill`:
//     seed 1    date "2026-03-01 10:00"    lang en    net on     these are the defaults
//     tuning FILE     the remote configuration: assets/tuning/live.json; `none` for the built-in values
//     world FILE      all numbers of the world map, in place of assets/tables/world.json
//     data DIR        the player's files; a fresh folder when nothing is said. A mere name is a folder of this run
//     photo FILE      what the player chooses when he is asked for a picture of his own
//     reached N       the player has come to level N, and closed what came with it: the game opens at home
//     level N         the same, and starts the game with level N open, so it comes last. The next touch begins the run.
//                     Without either a new player begins in level 1, in the same way
//   Time:
//     frames MS       from now on a frame takes so many milliseconds, as on a slower phone; also before the first frame
//     frames 8 50     each takes as long as chance will have it, between these two, and now and then one 300
//     wait S          S seconds of the game
//     idle S          the same, and the game rests meanwhile as it does when nobody touches it: see app/Rest.h
//     until WHAT S    until WHAT holds; fails after S seconds
//     expect WHAT     fails unless WHAT holds now
//       WHAT is `scene NAME`, `ui "NAME"` (visible and not covered; of a grey button only its text), `pref KEY VALUE`
//       or `state KEY VALUE`, where a number may follow <, > or =. Keys are in PlayerPrefsKeys.h; the game names its
//       states with engine::States, and `print state ?` fails with a list of them.
//       "memory" is the most it has taken so far, in megabytes, "grown" how much of that since it was first asked.
//       "calm" are the seconds since anything moved but what sways on its place: after three the game draws less, after
//       twenty one picture a second. "signedin" is 1 while the game's server knows the player. For "loudness" and
//       "peak" see app/SoundRecorder.h.
//   Touches:
//     tap X Y         tap "NAME" (the first visible control with this object name or text; where it lies in a popup
//                     that has just appeared and takes no taps yet, the tap waits for that, up to three seconds)
//     press X Y       move X Y S (takes S seconds)       release
//     finger 2        the next touches are those of a second finger, until `finger 1`. The other one stays as it is
//     pinch X Y F S   two fingers go F times as far apart there, within S seconds
//     tap random S    random taps and drags for S seconds
//     autoplay on     the game's autoplayer turns the view, up to the edge of each gap; `off` ends every form
//     autoplay lose   the same, but it turns the next danger under the ball
//     autoplay S D    a finger does it, with S seconds of reaction time and up to D degrees of error. It aims for the
//                     middle of gaps, and gets what lies there: 0.2 5 is a good player
//     back            the back key
//     type TEXT       into the text field that was tapped, in place of what it has, and the return key
//   What may happen to a game:
//     size 540 960    of the screen, at any time: a phone that folds. Never wider than a tablet held upright
//     notch 60 30     pixels that the phone keeps to itself at the top and the bottom; at any time
//     leave S         it goes to the background for S seconds
//     newcontext      the graphics card forgets everything, as on Android while the game is in the background
//     trouble S       random taps and drags, while the connection comes and goes, adverts do not answer, and so on
//     rounds N        N rounds of the second mode, and whatever else is there; see app/IslandPlayer.h
//     win S           closes what is open, by buttons named "Close", "Claim", "Next" and the like, wins a level and
//                     begins the next one; fails after S seconds
//   Looking:
//     shot FILE       a PNG of the frame
//     film DIR S      one every S seconds from now on, named by its time; 0 ends it
//     record FILE     what is heard, as a WAV, from now on; `off` ends it, and so does the end of the game
//     print WHAT      without a value
//     tree            the visible interface: name, text, rectangle; `tree FILE` writes it there
//     bench S "TITLE" measures S seconds; see app/Bench.h
//   The rest:
//     repeat N            the lines up to `end`, so many times; not inside another one
//     set pref KEY int|float|text VALUE                  also before the first frame
//     net off         at any time, also before the first frame; the server cannot be reached either, until `net on`
//     adverts S       an advert appears S seconds after it was asked for, and is answered S seconds after its end. A
//                     video is covered from 1.5 on and given up from 60 on, any other one is given up from 3 on
//     platform person 1   who signs in with Google from now on; or `person 2`, `cancel`, `timeout`, and `sheet` for
//                         the one on which the player chooses. Also before the first frame
//     run PROGRAM ...     runs a program of this computer, and fails when that does; see tests/play/server/nginx/
//     restart         ends the game and starts it again with the same data, in a new process
//     kill            the same, but killed in the middle of everything
//
// `startGame` makes the game known and loads its first scene.
int Drive(const std::string& scriptPath, const std::function<void()>& startGame);

}  // namespace app
