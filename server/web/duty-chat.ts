import { html } from 'hono/html'
import { pageLayout } from './layout'

/**
 * The chat of a race, for staff and runners. The app around this page records voice messages, and passes them to it.
 */
export const dutyChat = pageLayout(
  '消息',
  html`<style>
      body {
        padding: 12px 12px 84px;
      }
      ol {
        margin: 0;
        padding: 0;
        background: none;
        list-style: none;
      }
      li {
        display: grid;
        grid-template-columns: 40px auto 1fr;
        gap: 0 10px;
        padding: 6px 0;
      }
      li img {
        width: 40px;
        aspect-ratio: 1;
        grid-row: 1 / 3;
        border-radius: 50%;
      }
      li small {
        grid-column: 2 / 4;
      }
      li > div {
        width: fit-content;
        max-width: 250px;
        padding: 10px 14px;
        border-radius: 4px 16px 16px;
        background: #fff;
        font-size: 17px;
        overflow-wrap: anywhere;
      }
      li.own {
        direction: rtl;
      }
      li.own > * {
        direction: ltr;
      }
      li.own small {
        text-align: right;
      }
      li.own > div {
        border-radius: 16px 4px 16px 16px;
        background: #165fe8;
        color: #fff;
      }
      audio {
        width: 210px;
        height: 36px;
        display: block;
      }
      form {
        position: fixed;
        inset: auto 0 0;
        margin: 0;
        padding: 8px 12px calc(8px + env(safe-area-inset-bottom));
        display: grid;
        grid-template-columns: 52px minmax(0, 1fr) 72px;
        gap: 8px;
        border-radius: 0;
        box-shadow: 0 -1px 0 #e6ecf6;
      }
      form button {
        height: 48px;
        border-radius: 24px;
        text-align: center;
        touch-action: none;
        user-select: none;
      }
      #talk {
        background: #e9f2ff;
        color: #165fe8;
        font-weight: 700;
      }
      #talk.on {
        background: #f14646;
        color: #060d22;
      }
    </style>
    <ol></ol>
    <form>
      <button id="talk" type="button" aria-label="按住说话">语音</button>
      <input name="text" maxlength="200" autocomplete="off" placeholder="对全场说" />
      <button class="btn">发送</button>
    </form>
    <script>
      const { token, match_id } = Object.fromEntries(new URLSearchParams(location.search))
      const [log, form, talk] = ['ol', 'form', '#talk'].map(name => document.querySelector(name))
      let last = 0

      async function ask(path, fields) {
        const init = fields && { method: 'POST', body: JSON.stringify({ match_id, ...fields }) }
        const address = '/webim/message/' + path + (fields ? '' : '?match_id=' + match_id + '&after=' + last)
        // Requests are sent one after the other: without a time limit, one that hangs would block the next.
        const signal = AbortSignal.timeout(fields ? 30000 : 10000)
        const reply = await fetch(address, { ...init, signal, headers: { token, 'content-type': 'application/json' } })
        return reply.json()
      }

      const made = (name, more) => Object.assign(document.createElement(name), more)
      let asked = Promise.resolve()
      const load = () => (asked = asked.then(show, show))
      async function show() {
        const { data } = await ask('list')
        for (const { id, name, avatar, text, sound, time, isOwn } of data ?? []) {
          last = id
          const said = made('div', { textContent: text })
          if (sound) said.append(made('audio', { src: sound, controls: true }))
          const line = made('li', { className: isOwn ? 'own' : '' })
          line.append(made('img', { src: avatar, alt: '' }), made('small', { textContent: name + ' ' + time }), said)
          log.append(line)
          scrollTo(0, document.body.scrollHeight)
        }
      }
      load()
      setInterval(load, 3000)

      // A message without a reply may have arrived. Sent again, it has the same key, so the server stores it only once.
      let unanswered
      form.addEventListener('submit', async event => {
        event.preventDefault()
        const text = form.text.value.trim()
        if (!text) return
        form.text.value = ''
        const sent = unanswered?.text === text ? unanswered : { text, key: String(Date.now()) }
        unanswered = sent
        try {
          const { code, msg } = await ask('send', sent)
          if (unanswered === sent) unanswered = undefined
          if (code !== 1) throw new Error(msg)
          load()
        } catch {
          form.text.value ||= text
        }
      })

      // Tells the app when to record. The app calls endRecord() if it can't, and showAG() with the address of the recording.
      const tell = (action, status) => parent.postMessage([{ action, status }], '*')
      const isOn = on => talk.classList.toggle('on', on)
      window.endRecord = () => isOn(false)
      window.showAG = async sound => {
        await ask('send', { text: '', sound })
        load()
      }
      talk.addEventListener('pointerdown', event => {
        talk.setPointerCapture(event.pointerId)
        isOn(true)
        tell('start', '')
      })
      talk.addEventListener('pointerup', () => {
        isOn(false)
        tell('end', 'send')
      })
      talk.addEventListener('pointercancel', () => {
        isOn(false)
        tell('cancel', 'cancel')
      })
      tell('audioshow', '')
    </script>`,
)
