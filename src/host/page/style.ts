const CORNERS = 16;
/** An outline made of shadows, because older browsers draw the strokes of HTML texts over the letters. */
const outline = Array.from({ length: CORNERS }, (_, i) => {
  const turn = (2 * Math.PI * i) / CORNERS;
  return `${(0.1 * Math.cos(turn)).toFixed(3)}em ${(0.1 * Math.sin(turn)).toFixed(3)}em #231F45`;
}).join();

/** Styles and animations of the HTML elements above the game's canvas. */
export const style = `
.over { position: fixed; inset: 0; z-index: 10; color: #fff; text-align: center; user-select: none;
  font: 400 20px "Lilita One", "ZCOOL KuaiLe", "Noto Sans SC", "PingFang SC", "Microsoft YaHei", sans-serif; }
.over b, .over button, .toast { font: inherit; color: inherit; text-shadow: ${outline}; }

.video { overflow: hidden; background: #1E7FC2; animation: appear .2s ease-out; touch-action: none; }
/* On wide screens the stage stands in the middle. */
.video > * { max-width: 75vh; margin-inline: auto; }
.video.ended { opacity: 0; pointer-events: none; transition: opacity .25s; }
.video header { position: absolute; inset: 0 0 auto; display: flex; justify-content: space-between; align-items: center;
  padding: calc(12px + env(safe-area-inset-top)) 14px 0; }
.video .left { display: flex; align-items: center; gap: 8px; height: 40px; padding: 0 16px 0 4px; border-radius: 20px;
  background: #1B2456; border: 2.5px solid #231F45; font-size: 17px; }
.video .left svg { width: 34px; height: 34px; }
.video .left circle { fill: none; stroke: #3B4A94; stroke-width: 5; }
.video .left .run { stroke: #FFCB2E; stroke-linecap: round; stroke-dasharray: 88; transition: stroke-dashoffset 1s linear;
  transform: rotate(-90deg); transform-origin: center; }
.video .left text { fill: #fff; font-size: 18px; text-anchor: middle; }
.video button { min-width: 84px; height: 44px; padding: 0 16px 4px; border: 2.5px solid #231F45; border-radius: 14px;
  background: linear-gradient(#FF9B86, #EE4A3E); box-shadow: inset 0 -5px #9E2230; font-size: 19px; cursor: pointer;
  position: relative; }
.video button::before { content: ""; position: absolute; inset: 3px 6px auto; height: 11px; border-radius: 8px;
  background: #fff; opacity: .42; }
.video button span { position: relative; }
.video button:active { transform: scale(.96); box-shadow: inset 0 -2px #9E2230; padding-bottom: 0; }
.video footer { position: absolute; inset: auto 0 0; padding-bottom: calc(22px + env(safe-area-inset-bottom));
  font-size: 21px; }

.play { position: absolute; inset: 0; width: 100%; height: 100%; }
.play g { transform-box: view-box; }
.turn { animation: turn 60s linear infinite; }
.drift { animation: drift 7s ease-in-out infinite alternate; opacity: .85; }
.late { animation-delay: -.5s; }
.float { animation: float 2s ease-in-out infinite alternate; }
.halo { animation: glow 1s ease-in-out infinite alternate; }
.hop { animation: hop .5s ease-out infinite alternate; }
.recoil { animation: recoil 1s infinite; }
.shot { animation: shot 1s infinite; }
.hit { animation: hit 1s infinite; }
.knocked { animation: knocked 1s infinite; transform-origin: 120px 198px; }
.open, .burst { opacity: 0; }
.last .open { opacity: 1; }
.last .shut, .last .shot, .last .hit { display: none; }
.last .recoil { animation: none; }
.last .burst { animation: burst .95s cubic-bezier(.1, .6, .5, 1); }

@keyframes appear { from { opacity: 0; } }
@keyframes turn { to { transform: rotate(360deg); } }
@keyframes drift { from { transform: translateX(-30px); } to { transform: translateX(30px); } }
@keyframes float { from { transform: translateY(-8px); } to { transform: translateY(8px); } }
@keyframes glow { from { transform: scale(.95); } to { transform: scale(1.06); } }
@keyframes hop { from { transform: translateY(0) scale(1.06, .94); } to { transform: translateY(-26px); } }
@keyframes recoil { 0%, 18%, 100% { transform: none; } 5% { transform: translateY(9px); } }
@keyframes shot { 0% { transform: none; opacity: 1; } 42% { transform: translateY(-360px) rotate(300deg); opacity: 1; }
  43%, 100% { transform: translateY(-360px); opacity: 0; } }
@keyframes hit { 0%, 41% { transform: scale(.3); opacity: 0; } 42% { transform: scale(.5); opacity: 1; }
  54%, 100% { transform: scale(1.15); opacity: 0; } }
@keyframes knocked { 0%, 42%, 100% { transform: none; } 48% { transform: translateY(-16px) scale(.94, 1.08); }
  60% { transform: scale(1.07, .92); } 75% { transform: scale(.98, 1.02); } }
@keyframes burst { from { transform: rotate(var(--way)) translateY(-40px) rotate(0); opacity: 1; }
  70% { opacity: 1; } to { transform: rotate(var(--way)) translateY(-430px) rotate(360deg); opacity: 0; } }

.toast { position: fixed; z-index: 11; inset: auto 0 24%; margin: 0 auto; width: max-content; max-width: 80%;
  padding: 9px 22px; border-radius: 22px;
  background: #1B2456e6; border: 2.5px solid #231F45; color: #fff; text-align: center; pointer-events: none;
  font: 400 18px "Lilita One", "ZCOOL KuaiLe", "Noto Sans SC", "PingFang SC", "Microsoft YaHei", sans-serif;
  animation: toast 2s forwards; }
@keyframes toast { 0% { opacity: 0; transform: translateY(14px); } 10%, 88% { opacity: 1; transform: none; }
  100% { opacity: 0; transform: translateY(-10px); } }
`;
